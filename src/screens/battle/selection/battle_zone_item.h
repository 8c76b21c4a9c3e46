// One zone of the BattleZonesDialog. Its button begins the search for an opponent.
#pragma once

#include <vector>

#include "engine/scene/component.h"
#include "records/forward.h"
#include "system/routines/frame_routine.h"

namespace vorn {

class ButtonSymbol;
class EventPointsAmountSymbol;
class Label;
class MultiCostButton;
class RequirementSymbol;
class ResourceAmountSymbol;
class Sprite;
class UIScalingSprite;

class BattleZoneItem : public Component {
 public:
  void Populate(const config::BattleZoneTemplate& zone);
  void SetSuggested(bool suggested);

  void Declare(Settings& settings) override;

 private:
  void ShowRewards();
  void HandleClick();

  Handle<Label> nameLabel_, difficultyLabel_, difficultyName_, xpBonus_;
  Handle<Sprite> xpIcon_;
  Handle<UIScalingSprite> image_;
  Handle<MultiCostButton> button_;
  Handle<RequirementSymbol> requirement_;
  Handle<SceneObject> suggestedLabel_, xpReward_;
  std::vector<Handle<ResourceAmountSymbol>> resourceRewards_;
  Handle<ResourceAmountSymbol> honourReward_;
  Handle<EventPointsAmountSymbol> pointsReward_;

  const config::BattleZoneTemplate* zone_ = nullptr;
  const config::BattleDifficultyTemplate* difficulty_ = nullptr;
  RoutineHandle search_;
};

}  // namespace vorn
