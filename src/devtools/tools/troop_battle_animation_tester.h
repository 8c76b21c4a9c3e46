// Steps through the animations of all troops that are shown: ui/devtools/animation_stepper.
#pragma once

#include "engine/scene/scene_object.h"

namespace vorn {

class Label;

class TroopBattleAnimationTester : public Component {
 public:
  static TroopBattleAnimationTester& Create();  // or the one that is there

  void Declare(Settings& settings) override;

 private:
  void Cycle(bool forwards);
  void Close() { Object().Destroy(); }

  Handle<Label> names_;
};

}  // namespace vorn
