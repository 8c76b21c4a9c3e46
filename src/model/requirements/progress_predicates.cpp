/*
 * Checks requirement records about quests, contests, campaigns and chests against the player's
 * current progress. RegisterProgressPredicates hands over a maker for each class, and the
 * predicates read the user's state anew on every Evaluate. Those for quests and owned chests can
 * also subscribe to that state through Watch, so that a change leads to a recheck. For chests with
 * a finite set of rewards, one count of what the player still lacks decides both whether the offer
 * passes and which reason the player reads when it doesn't.
 */
#include "model/requirements/progress_predicates.h"

#include <algorithm>

#include "config/entities/chests.h"
#include "config/entities/troop_progress.h"
#include "config/game_data.h"
#include "config/operations/rewards.h"
#include "foundation/collections/lists.h"
#include "foundation/text/lang.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/troops/player_troops.h"
#include "model/contests/contest_stage.h"
#include "model/contests/user_contests.h"
#include "model/context/model_context.h"
#include "model/context/player_ui.h"
#include "model/profile/player_env.h"
#include "model/profile/user_profile.h"
#include "model/progress/user_campaign.h"
#include "model/progress/user_quests.h"
#include "model/rewards/user_inventory.h"
#include "records/config/requirement.h"

namespace vorn {

namespace {

// Holds while the record's quest is in the record's state. Without a user, in the profile or at
// this device, it fails.
class QuestStatePredicate : public Predicate<config::QuestStateRequirement> {
 public:
  using Predicate::Predicate;

  bool Evaluate(const RequirementContext& context) const override {
    const UserProfile* user = UserFor(context.profile);
    return user && user->Quests().IsInState(Record().quest_id, Record().state);
  }

  void Watch(PlayerProfile& profile, const std::function<void()>& recheck,
             RequirementWatch& watch) const override {
    // The subscription is handed to `watch`, so whoever holds that decides how long rechecks go
    // on. Without a user nothing is added.
    if (UserProfile* user = UserFor(profile)) {
      watch.subscriptions.push_back(user->Quests().changed.Subscribe(recheck));
    }
  }
};

class ContestPredicate : public Predicate<config::ContestRequirement> {
 public:
  using Predicate::Predicate;

  bool Evaluate(const RequirementContext& context) const override {
    // Takes only the profile's own user. Unlike UserFor, this doesn't fall back to the player at
    // this device, so a profile without a user fails.
    const UserProfile* user = context.profile.User();
    if (!user) return false;
    const ContestStageBase& stage = user->Contests().Get(Record().contestType);
    // A record that lists no stages leaves the decision to the stage itself; otherwise the type of
    // the current stage must be in the list.
    if (Record().requiredStages.empty()) return stage.IsWaitingActiveOrPost();
    return Contains(Record().requiredStages, stage.StageTemplate().type);
  }
};

// Compares a count of completed nodes with a goal: for a goal of 5, 4 nodes fail and 5 pass.
// Evaluate uses the same two getters that report progress, so the result and the numbers shown
// can't disagree.
class CampaignCompletePredicate : public Predicate<config::CampaignCompleteRequirement> {
 public:
  using Predicate::Predicate;

  bool Evaluate(const RequirementContext& context) const override {
    return GetCurrentProgress(context) >= GetGoalProgress();
  }

  std::string GetShortMessage(const RequirementContext&) const override {
    return Lang::Tran("require-campaign-complete",
                      {{"campaignTitle", GetTitle(Record().campaign())}},
                      "You need to complete campaign [campaignTitle].");
  }

  int32_t GetGoalProgress() const override {
    return static_cast<int32_t>(Record().numNodesComplete);
  }

  int32_t GetCurrentProgress(const RequirementContext& context) const override {
    const UserProfile* user = context.profile.User();
    // A missing user or campaign counts as no progress, which fails every goal of 1 or more.
    if (!user || !Record().campaign()) return 0;
    return user->Campaign().GetCompletedCountIncludingEquivalent(*Record().campaign());
  }
};

class ChestPredicate : public Predicate<config::ChestRequirement> {
 public:
  using Predicate::Predicate;

  bool Evaluate(const RequirementContext& context) const override {
    const UserProfile* user = UserFor(context.profile);
    // The record's chest is checked before it is dereferenced, so a record without one isn't met.
    return user && Record().clientChest() &&
           user->Inventory().FindOwnedChest(*Record().clientChest());
  }

  void Watch(PlayerProfile& profile, const std::function<void()>& recheck,
             RequirementWatch& watch) const override {
    if (UserProfile* user = UserFor(profile)) {
      // The signal is that of the inventory as a whole, so changes to other items may cause a
      // recheck too.
      watch.subscriptions.push_back(user->Inventory().inventoryChanged.Subscribe(recheck));
    }
  }
};

// ---- Chests with a finite set of rewards ----

// How many promoted troops and cores the player lacks.
int32_t CountAvailableRewards(const UserProfile& user, const config::ClientChestTemplate& chest) {
  // The lists come from GetChestDetails with this player's environment, not straight from the
  // template.
  const config::ChestFactionOverrides details = GetChestDetails(GetQueryEnv(user), chest);
  const auto& lines = details.promotedTroopUpgradePaths_id;
  const auto lacksTroop = [&](const std::string& line) {
    return IsLocked(user.Context().Data(), user.Troops().GetTroopLevelByUpgradePathId(line).get());
  };
  const PowerCoreList& cores = user.PowerCores().Cores();
  const auto& kinds = details.promotedPowerCoreTemplates_id;
  // One core of a kind is enough for that kind to count as owned. A core without a template
  // matches none.
  const auto lacksCore = [&](const std::string& kind) {
    return std::none_of(cores.begin(), cores.end(), [&](const auto& core) {
      return core->Template() && core->Template()->id == kind;
    });
  };
  // Troops and cores are added up: 2 locked troop lines and 1 kind without a core give 3.
  return static_cast<int32_t>(std::count_if(lines.begin(), lines.end(), lacksTroop) +
                              std::count_if(kinds.begin(), kinds.end(), lacksCore));
}

int32_t CountOwned(const UserProfile& user, const config::ClientChestTemplate& chest) {
  const model::InventoryItemTO* owned = user.Inventory().FindOwnedChest(chest);
  return owned ? owned->count : 0;
}

std::string GetChestName(const UserProfile& user, const config::ShopChestItem& offer) {
  return GetChestTexts(GetQueryEnv(user), offer).name;
}

// Why the chest can't be bought.
std::string ExplainLackOfRewards(const UserProfile& user, const config::ShopChestItem& offer) {
  // Needs an offer with a chest. Act gets here only after Evaluate has failed, which means that
  // HasRewardsLeft has already read that chest.
  const config::ClientChestTemplate& chest = *offer.clientChest();
  const std::string name = GetChestName(user, offer);
  // Something is still lacking, so it is the unopened chests that block the purchase: with 3
  // rewards lacking and 3 chests owned, the player is told about those 3. With nothing lacking,
  // the chest counts as empty.
  if (CountAvailableRewards(user, chest) > 0) {
    const std::string owned = std::to_string(CountOwned(user, chest));
    return Lang::Tran("unpurchasable-crystal-hoarded-crystal",
                      {{"ChestName", name}, {"Amount", owned}},
                      "You have [Amount] [ChestName] in your inventory. Unable to purchase more.");
  }
  return ExplainEmptyChest(chest, name);
}

class ChestRewardsAvailablePredicate : public Predicate<config::ChestRewardsAvailableRequirement> {
 public:
  using Predicate::Predicate;

  bool Evaluate(const RequirementContext& context) const override {
    const UserProfile* user = UserFor(context.profile);
    // Without a user or an offer there is nothing to judge, and the requirement passes.
    return !user || !context.chestItem || HasRewardsLeft(*user, *context.chestItem);
  }

  std::string GetShortMessage(const RequirementContext& context) const override {
    const UserProfile* user = UserFor(context.profile);
    return user && context.chestItem ? GetChestName(*user, *context.chestItem) : std::string();
  }

  // The player can only be told why.
  void Act(const RequirementContext& context, Done done) const override {
    RequirementDialogData dialog;
    dialog.title = GetShortMessage(context);
    // Evaluate is asked again because Act may also be called while the requirement holds; then the
    // general text is used. A failed Evaluate proves that both the user and the offer exist, which
    // the dereferences in the other branch rely on.
    dialog.desc =
        Evaluate(context)
            ? Lang::Tran("unpurchasable-crystal-default-message", "Unable to purchase crystal")
            : ExplainLackOfRewards(*UserFor(context.profile), *context.chestItem);
    dialog.callToAction = Lang::Tran("button-ok", "OK");
    // Whatever the player answers, the same default result is reported, since this dialog offers
    // no remedy.
    context.profile.Context().Ui().ShowRequirement(
        dialog, [done = std::move(done)](bool) { Report(done, {}); });
  }
};

}  // namespace

// A new predicate class in this file needs its own line here, or no maker is handed over for its
// record.
void RegisterProgressPredicates(const PredicateCache::AddMaker& add) {
  AddPredicate<QuestStatePredicate>(add);
  AddPredicate<ContestPredicate>(add);
  AddPredicate<CampaignCompletePredicate>(add);
  AddPredicate<ChestPredicate>(add);
  AddPredicate<ChestRewardsAvailablePredicate>(add);
}

// The profile's own user comes first. The result can still be null, so callers must check it.
UserProfile* UserFor(const PlayerProfile& profile) {
  return profile.User() ? profile.User() : profile.Context().user;
}

std::string ExplainEmptyChest(const config::ClientChestTemplate& chest, const std::string& name) {
  // The chest's own text key wins and is looked up without a fallback text. Both texts get the
  // name as [ChestName].
  if (!chest.outOfRewards.empty()) return Lang::Tran(chest.outOfRewards, {{"ChestName", name}});
  return Lang::Tran("unpurchasable-crystal-out-of-rewards-message", {{"ChestName", name}},
                    "There are no more bots available from this [ChestName].");
}

bool HasRewardsLeft(const UserProfile& user, const config::ShopChestItem& offer) {
  const config::ClientChestTemplate* chest = offer.clientChest();
  // Each unopened chest is counted as one reward to come. With 3 rewards lacking, 2 owned chests
  // still allow a purchase and 3 don't; with none lacking, 0 < 0 fails even for a player who owns
  // no chest.
  return !IsBoxGacha(chest) || CountOwned(user, *chest) < CountAvailableRewards(user, *chest);
}

}  // namespace vorn
