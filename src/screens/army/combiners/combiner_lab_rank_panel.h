// The lab's left panel: who forms the combiner, what it can do, and the button that puts it
// together or gives it another star. See ui/army/combiners/rank.
#pragma once

#include <vector>

#include "engine/scene/component.h"
#include "engine/templates/action_call.h"

namespace vorn {

class Combiner;
class CombinerLabTimer;
class CombinerMemberItem;
class Label;
class MultiCostButton;
class RequirementSymbol;
class TechniqueInfo;
class TroopStarComponent;

class CombinerLabRankPanel : public Component {
 public:
  void Setup(const Combiner& combiner);  // again after each change of it

  void Declare(Settings& settings) override;

 private:
  void ShowMembers();
  void ShowTechniques();
  void ShowButton();
  void ButtonClick();
  void GetMoreBotsButtonClicked() { onGetMoreBots_(); }

  Handle<TroopStarComponent> stars_, nextStars_;
  Handle<SceneObject> nextRank_;  // there while there is one
  Handle<Label> membersNote_;
  std::vector<Handle<CombinerMemberItem>> members_;
  std::vector<Handle<TechniqueInfo>> techniqueInfos_;  // each with whether the combiner has it
  Handle<RequirementSymbol> combinerButtonRequirements_;
  Handle<MultiCostButton> combineButton_;
  Handle<SceneObject> getMoreBots_;  // in the button's place
  Handle<SceneObject> timeRequired_;
  Handle<Label> timeRequiredLabel_;
  Handle<CombinerLabTimer> timer_;
  Handle<Label> upgradeTitle_;

  ActionCall onGetMoreBots_;

  const Combiner* combiner_ = nullptr;
};

}  // namespace vorn
