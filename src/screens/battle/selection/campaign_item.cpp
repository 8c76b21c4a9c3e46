#include "screens/battle/selection/campaign_item.h"

#include <algorithm>
#include <string>

#include "config/game_data.h"
#include "config/operations/rewards.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/profile/player_faction.h"
#include "model/progress/user_campaign.h"
#include "model/requirements/predicate_cache.h"
#include "model/requirements/requirements.h"
#include "records/config/meta.h"
#include "records/config/reward.h"
#include "records/record.h"
#include "screens/battle/selection/difficulty_labels.h"
#include "screens/shared/portraits/load_portrait.h"
#include "screens/shared/portraits/troop_star_component.h"
#include "screens/shop/rewards/reward_panel_symbol.h"
#include "screens/shop/rewards/too_much.h"
#include "session/session.h"
#include "ui/costs/multi_cost_button.h"
#include "ui/highlights/highlights_manager.h"
#include "ui/labels/populate_util.h"
#include "ui/requirements/requirement_symbol.h"
#include "ui/symbols/resource_amount_symbol.h"
#include "ui/tables/qv_ui_grid.h"

namespace vorn {

using SceneObjectUtils::SetActiveIfExists;

namespace {

PlayerCampaignNode* FindPlayableNode(PlayerCampaignGroup& campaign) {
  auto& nodes = campaign.Nodes();
  const auto found =
      std::ranges::find_if(nodes, [](const PlayerCampaignNode& node) { return node.CanPlay(); });
  return found == nodes.end() ? nullptr : &*found;
}

// One that brings its own troops.
bool IsPuzzle(const PlayerCampaignNode* node) {
  return node && HasForcedTroops(node->Template().campaignLevel());
}

}  // namespace

void CampaignItem::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("number", number_);
  settings.Require("title", title_);
  settings.Require("desc", desc_);
  settings.Add("image", image_);
  settings.Add("missionTitle", missionTitle_);
  settings.Add("missionDesc", missionDesc_);
  settings.Require("difficulty", difficulty_);
  settings.Require("difficultyName", difficultyName_);
  settings.Add("loot", loot_);
  settings.Add("lootNote", lootNote_);
  settings.Add("winRewards", winRewards_);
  settings.Require("available", available_);
  settings.Require("complete", complete_);
  settings.Require("recommendedPower", recommendedPower_);
  settings.Add("puzzle", puzzle_);
  settings.Require("completeState", completeState_);
  settings.Require("prize", prize_);
  settings.Require("prizeName", prizeName_);
  settings.Add("prizeStars", prizeStars_);
  settings.Require("progress", progress_);
  settings.Require("button", button_);
  settings.Require("requirement", requirement_);
}

void CampaignItem::Setup(PlayerCampaignGroup& campaign) {
  group_ = &campaign.Template();
  const bool isLocked = !Requirements::Eval(group_->requirements(), {User()});
  PopulateUtil::Populate(
      number_, Lang::Tran("campaign-group-number-header",
                          {{"number", std::to_string(group_->sortOrder)}}, "Campaign [number]:"));
  title_->SetText(GetTitle(group_));
  desc_->SetText(
      isLocked ? Lang::Tran("campaign-desc-locked", "This campaign is not currently available")
               : GetDescription(group_));
  LoadPortraitInto(image_, PortraitOf(group_));

  ShowMission(FindPlayableNode(campaign));
  ShowProgress(campaign);
  ShowPrize();
  requirement_->SetRequirements(Online().Context().Predicates().Create(group_->requirements()),
                                {.resources = true, .builders = true});
  HighlightsManager::SetHighlightKeyForObject(button_->Object(), "campaigngroup:" + group_->id);
}

void CampaignItem::ShowMission(const PlayerCampaignNode* node) {
  available_->SetActive(node);
  complete_->SetActive(!node);
  recommendedPower_->SetActive(node && !IsPuzzle(node));
  SetActiveIfExists(puzzle_, IsPuzzle(node));
  if (!node) return;

  const config::CampaignNode& mission = node->Template();
  PopulateUtil::Populate(missionTitle_, GetTitle(&mission));
  PopulateUtil::Populate(missionDesc_, GetDescription(&mission));
  ShowDifficulty(static_cast<float>(mission.difficultyPower), /*useMax=*/true, *difficulty_,
                 *difficultyName_);

  const config::CampaignLevel* level = mission.campaignLevel();
  bool fits = true;  // full stores are told for all campaigns
  for (size_t i = 0; i < loot_.size(); ++i) {
    const bool has = level && i < level->loot.size();
    loot_[i]->Object().SetActive(has);
    if (!has) continue;
    const config::Resource& loot = level->loot[i];
    const int32_t left = loot.amount - node->raided.Get(loot.type);
    loot_[i]->Set(loot.type, left);
    fits &= !IsTooMuch({loot.type, left}) || IsTooMuch({loot.type, 1});
  }
  SetActiveIfExists(lootNote_, !fits);

  if (winRewards_) {
    winRewards_->Populate(mission.winRewards, [](RewardPanelSymbol& cell,
                                                 const veskel::Box<config::BaseReward>& reward) {
      cell.Setup(reward.get(), 1);
    });
  }

  button_->SetupCost(node->GetCostToPlay());
  button_->SetText(Lang::Tran("battle-now"));
  button_->ResetOnClick(*this, [this] { PlayClicked(); });
}

void CampaignItem::ShowProgress(PlayerCampaignGroup& campaign) {
  const auto total = static_cast<float>(campaign.Nodes().size());
  const float percent = static_cast<float>(campaign.GetCompletedCount()) / total * 100;
  completeState_->SetText(Lang::Tran("campaign-group-completed-percent",
                                     {{"percent", AddCommasToNumber(percent)}},
                                     "[percent]% completion"));
  const bool isLocked = !Requirements::Eval(group_->requirements(), {User()});
  int32_t number = 0;
  progress_->Populate(campaign.Nodes(),
                      [&](CampaignProgressNode& marker, const PlayerCampaignNode& node) {
                        marker.SetUp(node, ++number, isLocked);
                      });
}

// What waits at its end: as the campaign says, else the crystal of the last battle.
void CampaignItem::ShowPrize() {
  const config::BaseReward* prize = group_->displayRewardOverride.get();
  if (const auto& last = group_->campaignNodes.back().winRewards; !prize && !last.empty()) {
    prize = veskel::As<config::ChestReward>(last.front().get());
  }
  const auto* troop = veskel::As<config::TroopUnlockReward>(prize);
  const auto* line = troop ? GetTroopUpgradePath(*troop, User().Faction().Faction()) : nullptr;
  SetActiveIfExists(prizeStars_, line);
  if (prizeStars_) prizeStars_->SetTroop(line);
  prize_->Object().SetActive(prize);
  if (!prize) return prizeName_->SetText("");
  const std::string name = prize_->Setup(prize, 1).name;
  const std::string& ownText = group_->campaignRewardTextOverride;
  prizeName_->SetText(ownText.empty() ? name : Lang::Tran(ownText));
}

void CampaignItem::PlayClicked() {
  PlayerCampaignGroup& campaign = User().Campaign().FindOrAddGroup(*group_);
  if (PlayerCampaignNode* node = FindPlayableNode(campaign)) node->Play(/*onlyIfPlayable=*/true);
}

REGISTER_COMPONENT(CampaignItem);

// ---- One of its battles ----

void CampaignProgressNode::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("locked", locked_);
  settings.Require("current", current_);
  settings.Require("complete", complete_);
  settings.Add("puzzle", puzzle_);
  settings.Add("numbers", numbers_);
}

void CampaignProgressNode::SetUp(const PlayerCampaignNode& node, int32_t number, bool forceLocked) {
  const bool canPlay = node.CanPlay();
  locked_->SetActive(forceLocked || (!node.completed && !canPlay));
  current_->SetActive(!forceLocked && canPlay);
  complete_->SetActive(!forceLocked && node.completed);
  SetActiveIfExists(puzzle_, IsPuzzle(&node));
  for (const auto& label : numbers_) PopulateUtil::Populate(label, number);
}

REGISTER_COMPONENT(CampaignProgressNode);

}  // namespace vorn
