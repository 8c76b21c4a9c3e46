// Shows one of two groups of objects:
//
//   <BooleanSwitcher on="true" enabledWhenTrue="tick, label" enabledWhenFalse="cross"/>
#pragma once

#include <vector>

#include "engine/scene/scene_object.h"

namespace vorn {

class BooleanSwitcher : public Component {
 public:
  bool IsOn() const { return on_; }
  void SetSwitch(bool on);
  void EnableSwitcher() { SetSwitch(true); }
  void DisableSwitcher() { SetSwitch(false); }
  void ToggleSwitcher() { SetSwitch(!on_); }
  Event<bool> stateChanged;  // at every setting

  static void SetSwitch(const SceneObject& root, bool on);  // all the active ones on and below it

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override { SetSwitch(on_); }

  bool on_ = false;
  std::vector<Handle<SceneObject>> enabledWhenTrue_, enabledWhenFalse_;
};

}  // namespace vorn
