/*
 * Fills one reward tile with a picture, a name, a header and a description, or with a troop in
 * place of the picture. Setup clears what an earlier reward left and then branches by the reward's
 * type. For a resource, currency_ keeps the total and amount_ the number on show: without arrival_
 * it is set at once, otherwise CountUp runs it up from 0 when the arrival begins. ExplainDuplicate
 * and LineUp belong after Setup, since the one replaces a text that it writes and the other
 * measures the finished texts.
 */
#include "screens/shop/rewards/reward_info.h"

#include <algorithm>

#include "config/entities/entity_common.h"
#include "config/entities/levels.h"
#include "config/entities/techniques.h"
#include "config/entities/troop_progress.h"
#include "config/game_data.h"
#include "config/language/resource_texts.h"
#include "config/operations/resources.h"
#include "config/operations/rewards.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/army/troops/player_troops.h"
#include "model/army/troops/troop_state.h"
#include "model/profile/player_env.h"
#include "model/profile/player_info.h"
#include "model/profile/user_rooster_data.h"
#include "model/rewards/reward_claims.h"
#include "screens/army/crystals/crystal_contents_dialog.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "screens/shop/rewards/arrival.h"
#include "screens/shop/rewards/reward_panel_symbol.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"
#include "ui/stats/stat_descriptions.h"

namespace vorn {
namespace {

using veskel::As;

std::string HeaderOf(const config::BaseReward* reward) {
  if (const auto* currency = As<config::CurrencyReward>(reward)) {
    const config::Resource* resource = currency->resource.get();
    // A currency reward without a resource falls under the general header too. Only player
    // experience gets its own, which differs once there is no next level to reach.
    if (!resource || resource->type != config::ResourceType::PlayerXp) {
      return Lang::Tran("reward-header-resource", "Resources Gained");
    }
    return User().Info().NextLevel() ? Lang::Tran("reward-header-experience", "For your level")
                                     : Lang::Tran("reward-header-experience-top");
  }
  if (As<config::BattleBoosterReward>(reward)) {
    return Lang::Tran("reward-header-boost", "Battle Boost Gained");
  }
  if (As<config::PowerCoreReward>(reward)) return Lang::Tran("reward-header-core");
  return As<config::ChestReward>(reward) ? Lang::Tran("reward-header-chest", "Chest Gained") : "";
}

// What it will do in a battle, or why it does nothing yet; empty for all that does nothing there by
// itself.
std::string EffectOf(const config::BaseReward* reward) {
  if (const auto* boosts = As<config::BattleBoosterReward>(reward)) {
    const config::BattleBoost* boost = boosts->boost();
    return TranslateDescription(boost, GetCurrentBoostLevel(GetQueryEnv(User()), boost));
  }
  if (const auto* experience = As<config::AdminTroopXpReward>(reward)) {
    const OwnedTroop troop =
        User().Troops().GetTroopLevelByUpgradePathId(experience->troopUpgradePath_id);
    // Experience for a troop that is still locked has to wait, and that is all there is to
    // explain; for an unlocked one the text is empty.
    return IsLocked(Data(), troop.get()) ? Lang::Tran("troop-experience-waits", "") : "";
  }
  const auto* cores = As<config::PowerCoreReward>(reward);
  const config::PowerCoreTemplate* core = cores ? cores->powerCoreTemplate() : nullptr;
  // A core is described by the first of its upgrade levels, or without a level if it has none.
  // Rewards of the remaining types arrive here with both pointers null.
  const bool hasLevels = core && !core->upgradeLevels.empty();
  return TranslateDescription(core, hasLevels ? &core->upgradeLevels.front() : nullptr);
}

const config::TroopTemplate* FirstLevelOf(const config::TroopUpgradePath* line) {
  // Level 0 stands for the troop while it is locked. A line that has no such level is shown by its
  // level 1, and the result is null if that is missing too.
  const config::TroopTemplate* locked = GetTroopLevel(Data(), line, 0);
  return locked ? locked : GetTroopLevel(Data(), line, 1);
}

}  // namespace

void RewardInfo::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("rewardImage", rewardImage_);
  settings.Require("titleLabel", titleLabel_);
  settings.Add("rewardTypeHeader", rewardTypeHeader_);
  settings.Add("troop", troop_);
  settings.Add("description", description_);
  settings.Add("textsAbove", textsAbove_);
  settings.Add("textsBelow", textsBelow_);
  settings.Add("infoButton", infoButton_);
  settings.Add("arrival", arrival_);
  settings.Add("countSeconds", countSeconds_);
  settings.Action("ShowContents", this, &RewardInfo::ShowContents);
}

void RewardInfo::OnCreated() {
  // Registered once for the life of the tile. Later calls of Setup only change currency_, which
  // CountUp reads when the signal comes.
  if (arrival_) Listen(arrival_->began, [this] { CountUp(); });
}

void RewardInfo::Setup(const config::BaseReward* reward, int32_t count) {
  // The counting has to stop before currency_ is cleared, because DrawAmount reads the resource's
  // type from it.
  amount_.Stop();
  currency_.reset();
  if (troop_) troop_->Object().SetActive(false);
  // Only the first proposal for the description: ExplainIfNew, ShowTroop and ExplainDuplicate may
  // replace it later.
  PopulateUtil::Activate(description_, EffectOf(reward));
  PopulateUtil::Activate(rewardTypeHeader_, HeaderOf(reward));
  const auto* chests = As<config::ChestReward>(reward);
  chest_ = chests ? chests->chestId() : nullptr;
  SceneObjectUtils::SetActiveIfExists(infoButton_, chest_ != nullptr);
  rewardImage_->Object().SetActive(true);
  const auto* currency = As<config::CurrencyReward>(reward);
  // A currency passes 1 because its count goes into the total below; for other rewards the picture
  // is told how many there are.
  titleLabel_->SetText(rewardImage_->Setup(reward, currency ? 1 : count).name);

  if (currency && currency->resource) {
    currency_ = *currency->resource;
    // Three rewards of 500 make 1500. The product is formed in 64 bits, and Saturate fits it to
    // the amount's own type.
    currency_->amount =
        Saturate(int64_t{count} * currency_->amount);  // the title tells of them all
    // With an arrival the number is left to CountUp, so the total doesn't show before the count
    // begins.
    if (!arrival_) amount_.Set(currency_->amount);
    ExplainIfNew(*currency_);
  } else if (const auto* troop = As<config::TroopUnlockReward>(reward)) {
    ShowTroop(*troop);
  } else if (As<config::PlayerNameChangeReward>(reward)) {
    PopulateUtil::Tran(titleLabel_, "reward-name-change", "Name Change");
  }
}

void RewardInfo::ExplainDuplicate(const config::BaseReward& troop) {
  std::string instead;
  // Lists the currencies given in place of the troop, separated by commas, and passes over
  // everything else. If none is left, an empty text replaces the description that Setup wrote for
  // the troop.
  for (const auto& reward : GetRewardsForDuplicate(User(), troop)) {
    const auto* currency = As<config::CurrencyReward>(reward.get());
    if (!currency || !currency->resource) continue;
    if (!instead.empty()) instead += ", ";
    instead += GetResourceString(currency->resource->type, currency->resource->amount);
  }
  PopulateUtil::Activate(
      description_,
      instead.empty() ? std::string() : Lang::Tran("reward-duplicate", {{"instead", instead}}));
}

void RewardInfo::LineUp(const std::vector<RewardInfo*>& tiles) {
  // The texts above and below are levelled separately, each in two passes: first the greatest
  // height is found, then all get it. Heights of 40, 60 and 52 all become 60. Tiles without that
  // part are skipped.
  for (const auto texts : {&RewardInfo::textsAbove_, &RewardInfo::textsBelow_}) {
    int32_t height = 0;
    for (const RewardInfo* tile : tiles) {
      if (tile->*texts) height = std::max(height, (tile->*texts)->Height());
    }
    for (RewardInfo* tile : tiles) {
      if (tile->*texts) (tile->*texts)->SetHeight(height);
    }
  }
}

// The player learns what a resource is for when he first gets any besides what every player begins
// with. Those that he has stores for he knows from the beginning.
void RewardInfo::ExplainIfNew(const config::Resource& resource) {
  // Experience is counted anew at every level. Its header says what it is for.
  if (resource.type == config::ResourceType::PlayerXp) return;
  const config::ResourceTemplate* kind = GetResourceTemplateByType(Data(), resource.type);
  if (!kind || kind->capped) return;
  const std::vector<config::Resource> seeds = GetSeededResources(Data());
  const config::Resource* seed =
      Find(seeds, [&](const config::Resource& each) { return each.type == resource.type; });
  // The most that he can have if this is his first gain, whether or not it has been added yet.
  // With a seed of 100 and a reward of 50, a player with up to 150 gets the explanation; with 151
  // he must have had some from elsewhere.
  const int64_t most = int64_t{resource.amount} + (seed ? seed->amount : 0);
  if (User().resources.Get(resource.type) > most) return;
  PopulateUtil::Activate(description_, Lang::Tran(GetResourceDescId(resource.type), ""));
}

void RewardInfo::ShowTroop(const config::TroopUnlockReward& reward) {
  const auto* line = GetTroopUpgradePath(reward, GetQueryEnv(User()).userFaction);
  if (!line) return;
  const OwnedTroop owned = User().Troops().GetTroopLevelByUpgradePathId(line->id);
  // Only a troop that he owns can be marked as viewed, and only if it isn't yet. This comes before
  // the checks below, so it also holds for a tile that has no troop part.
  if (owned && !HasBeenViewed(Online().Context(), owned.get())) {
    User().RoosterData().SetTroopViewed(line->id);
  }

  // An owned troop is shown at the level that the player has reached, any other at the beginning
  // of its line.
  const config::TroopTemplate* troop =
      owned ? GetTemplate(Data(), owned.get()) : FirstLevelOf(line);
  // Nothing has been hidden up to here, so without a template or a troop part the tile keeps the
  // picture and name from Setup.
  if (!troop || !troop_) return;
  rewardImage_->Object().SetActive(false);
  troop_->Object().SetActive(true);
  troop_->SetTemplate(*troop);
  PopulateUtil::Activate(description_, Lang::Tran(GetDescription(troop)));
}

void RewardInfo::ShowContents() {
  // Setup activates the info button only if chest_ is set, so the button leads here with a chest.
  ShowCrystalContents(chest_);
}

void RewardInfo::DelayArrival(float seconds) {
  // Added to the delay that the arrival has already, not put in its place; a second call would
  // therefore lengthen it again.
  if (arrival_) arrival_->delaySeconds += seconds;
}

void RewardInfo::CountUp() {
  // The arrival also begins for rewards that aren't resources, and those have nothing to count.
  if (!currency_) return;
  // Starts from zero even if an earlier count has left another number.
  amount_.Set(0);
  amount_.CountTo(currency_->amount, countSeconds_);
}

void RewardInfo::DrawAmount() {
  // Reads currency_ without a check: amount_ is set or counted only while it holds a resource, and
  // any new use of amount_ has to keep to that.
  titleLabel_->SetText(Lang::Tran("number-of-resource",
                                  {{"Number", AddCommasToNumber(amount_.Shown())},
                                   {"Resource", GetResourceName(currency_->type)}},
                                  "[Number] [Resource]"));
}

REGISTER_COMPONENT(RewardInfo);

}  // namespace vorn
