// The lab's right panel: the combiner's level and figures, the next ones, and the button that leads
// there. See ui/army/combiners/level.
#pragma once

#include "engine/scene/component.h"

namespace vorn {

class Combiner;
class CombinerLabTimer;
class Label;
class MultiCostButton;
class RequirementSymbol;
class SimpleStatBarSymbol;

class CombinerLabLevelPanel : public Component {
 public:
  void Setup(const Combiner& combiner);  // again after each change of it

  void Declare(Settings& settings) override;

 private:
  void ShowStats();
  void ShowButton();
  void LevelUpButtonClick();

  Handle<Label> level_, powerLabel_;
  Handle<SimpleStatBarSymbol> health_, damage_;
  Handle<Label> waitsFor_;
  Handle<RequirementSymbol> requirement_;
  Handle<MultiCostButton> levelUpButton_;
  Handle<MultiCostButton> greyButton_;  // in its place: a tap tells what is missing
  Handle<SceneObject> timeToUnlockHolder_;
  Handle<Label> timeToUnlockLabel_;
  Handle<CombinerLabTimer> timer_;

  const Combiner* combiner_ = nullptr;
};

}  // namespace vorn
