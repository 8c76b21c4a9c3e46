// One campaign of the CampaignGroupsDialog: how far the player is, what the next battle is about,
// and the button that leads there.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/component.h"
#include "records/forward.h"

namespace vorn {

class CampaignProgressNode;
class Label;
class MultiCostButton;
class PlayerCampaignGroup;
class PlayerCampaignNode;
class QVUIGrid;
class RequirementSymbol;
class ResourceAmountSymbol;
class RewardPanelSymbol;
class TroopStarComponent;
class UIScalingSprite;

class CampaignItem : public Component {
 public:
  void Setup(PlayerCampaignGroup& campaign);

  void Declare(Settings& settings) override;

 private:
  void ShowMission(const PlayerCampaignNode* node);
  void ShowProgress(PlayerCampaignGroup& campaign);
  void ShowPrize();
  void PlayClicked();

  Handle<Label> number_, title_, desc_;
  Handle<UIScalingSprite> image_;
  Handle<Label> missionTitle_, missionDesc_, difficulty_, difficultyName_;
  std::vector<Handle<ResourceAmountSymbol>> loot_;
  Handle<QVUIGrid> winRewards_;
  Handle<SceneObject> lootNote_;  // while the stores have room for a part only
  Handle<SceneObject> available_, complete_, recommendedPower_, puzzle_;
  Handle<Label> completeState_;
  Handle<RewardPanelSymbol> prize_;
  Handle<Label> prizeName_;
  Handle<TroopStarComponent> prizeStars_;  // of a troop
  Handle<QVUIGrid> progress_;
  Handle<MultiCostButton> button_;
  Handle<RequirementSymbol> requirement_;

  const config::CampaignGroup* group_ = nullptr;
};

// One battle on the way through a campaign.
class CampaignProgressNode : public Component {
 public:
  void SetUp(const PlayerCampaignNode& node, int32_t number, bool forceLocked);

  void Declare(Settings& settings) override;

 private:
  Handle<SceneObject> locked_, current_, complete_, puzzle_;
  std::vector<Handle<Label>> numbers_;
};

}  // namespace vorn
