/*
 * Carries out the player's changes directly on the profile handed in, through its resources,
 * records, quests, troops and power cores. The clock, config, screens and events come from the
 * profile's context. PlayerActions holds no fields, so one instance can serve many profiles.
 * Several functions depend on their order of steps, such as reading a quest's progress before
 * recording it as completed. ActionsFor chooses between the context's instance and a shared plain
 * one.
 */
#include "model/context/player_actions.h"

#include <algorithm>

#include "config/game_data.h"
#include "model/alliance/alliance.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/troops/player_troops.h"
#include "model/army/troops/troop_upgrades.h"
#include "model/chat/chats_manager.h"
#include "model/context/analytics.h"
#include "model/context/model_context.h"
#include "model/context/player_ui.h"
#include "model/profile/player_info.h"
#include "model/profile/player_stats.h"
#include "model/profile/user_profile.h"
#include "model/progress/user_quests.h"
#include "model/rewards/reward_claims.h"
#include "model/rewards/user_records.h"

namespace vorn {

using config::ResourceType;

void PlayerActions::RefreshSquadSlotUnlocks(UserProfile& user, int32_t newSquadSlotCount) {
  user.profileExtra.unlockedSquadSlots = newSquadSlotCount;
}

void PlayerActions::SetPersonalFlag(UserProfile& user, const config::PersonalFlag& flag) {
  user.Info().SetPersonalFlag(flag);
  // The flag is kept twice, in the player's info and in his alliance membership, and both copies
  // must change together.
  if (user.InAlliance()) user.AllianceMembership()->flag = flag;
}

// Does nothing unless CanLevelUp accepts the step, so a stale or repeated request costs no
// experience. PreStateChange must come before the first change to the profile. The rewards are
// applied while the info still holds the old level, and the reminders are raised once the new
// level is set.
void PlayerActions::UpdatePlayerLevel(UserProfile& user, const config::PlayerLevel& current,
                                      const config::PlayerLevel& next) {
  if (!user.Info().CanLevelUp(current, next)) return;
  user.Quests().PreStateChange();
  user.resources.Spend(ResourceType::PlayerXp, next.xpRequired);
  user.Context().Ui().ShowLevelUp(current, next);  // now, since the next level may follow at once
  user.Records().ApplyRewards(next.levelupRewards);
  user.Info().SetPlayerLevel(next);
  TrackEvent(user.Context(), "player.levelup");
  TrackFBEvent(user.Context(), "PlayerLevel" + std::to_string(next.level));
  user.Context().events.remindersChanged.Raise();
}

void PlayerActions::CompleteQuest(UserProfile& user, const config::QuestTemplate& quest) {
  const auto status = user.Quests().GetQuestStatus(&quest);
  // A quest without a status counts as 100 percent. This is read before AddCompletedQuest, so the
  // event reports the progress at the moment of collecting.
  const int32_t progress = status ? status->GetPercentageProgress() : 100;
  TrackEvent(user.Context(), "ig.quest.collect",
             {{"ig_item_group", quest.upgradePath},
              {"ig_item", quest.id},
              {"ig_progress", std::to_string(progress)}});
  user.Quests().AddCompletedQuest({quest.id, DateTimeToUnixMs(user.Context().Now())});
  user.Records().Grant(quest.rewards, {config::RewardSourceType::Quest, quest.id});
}

void PlayerActions::SetInAppPurchaseTimelines(UserProfile& user,
                                              const std::vector<model::TimelineStatusTO>& timers) {
  user.profileExtra.timelineStatuses = timers;
}

void PlayerActions::ReconcileAttacks(UserProfile& user) {
  for (model::BattleResultTO& battle : user.Records().recentDefences) {
    // Marks the battle and tests the old mark in one step, so a second call skips it and takes
    // neither resources nor honour twice.
    if (std::exchange(battle.reconciled, true)) continue;
    if (battle.raided) {
      for (const auto& lost : battle.raided->resources) {
        const int32_t held = user.resources.Get(lost.type);
        if (held > 0 && lost.storageAmount > 0) {
          // The loss is capped at what is held now, since the player may have spent some after the
          // raid: with 50 held and 80 lost, 50 are spent.
          user.resources.Spend(lost.type, std::min(held, lost.storageAmount));
        }
      }
    }
    // Honour changes even for a battle without a raided record, so this stands outside the block
    // above.
    user.resources.Add(ResourceType::Honour, battle.defenderHonourChange);
    if (!battle.attackerWon) user.Stats().AddStat("defence-won", 1);
  }
}

void PlayerActions::ClaimReward(UserProfile& user, std::shared_ptr<commands::RewardTO> reward,
                                std::function<void(const commands::VornServiceResp&)>) {
  // The prefix is needed to reach the free function: inside the class the bare name finds this
  // member instead. The same holds for StashReward and UpgradeTroopInstant.
  vorn::ClaimReward(user, *reward, DateTimeToUnixMs(user.Context().Now()));
}

void PlayerActions::StashReward(UserProfile& user, std::shared_ptr<commands::RewardTO> reward) {
  vorn::StashReward(user, *reward);
}

void PlayerActions::BuyResource(UserProfile& user, const config::Resource& bought,
                                const config::Resource& spent, const std::string& transactionId,
                                const std::string& itemId) {
  user.resources.Spend(spent);
  user.resources.Add(bought);
  const std::string type(Name(bought.type));
  // An empty itemId makes the event name the resource type as the item.
  TrackSpend(user.Context(), "ig.buy", spent,
             {{"ig_item", itemId.empty() ? type : itemId},
              {"ig_item_currency_type", type},
              {"ig_item_quantity", std::to_string(bought.amount)},
              {"ig_item_group", "resource"},
              {"transaction_id", transactionId}});
}

void PlayerActions::FreeTopup(UserProfile& user) {
  --user.profileExtra.freeBattleStoneTopups;
  const auto stones = static_cast<int32_t>(user.Context().Data().Globals().stonesCap);
  // Adds the whole cap and not the gap up to it: with 2 stones held and a cap of 5, the amount
  // passed is 5, not 3.
  user.resources.Add(ResourceType::Stones, stones);
}

void PlayerActions::ClaimMembership(UserProfile& user, const std::string& allianceId) {
  user.Context().Chat().ClearAllianceChats();
  auto& request = user.membershipRequest;
  // A request to another alliance stays. The membership itself isn't set here.
  if (request && request->allianceId == allianceId) request = nullptr;
}

void PlayerActions::LeaveAllianceAfterKick(UserProfile& user) {
  user.SetAllianceMembership(nullptr);
}

Subscription PlayerActions::GetAllianceMembers(Alliance&, std::function<void(bool)> done) {
  // The callback runs before this returns, so the caller doesn't hold the subscription yet when it
  // is told of the failure.
  done(false);
  return {};
}

void PlayerActions::ReconcileEliteStage(UserProfile& user, const config::ContestTemplate&,
                                        const config::ContestStage& day) {
  user.resources.Add(ResourceType::Honour, day.postHonourAdjust);
}

void PlayerActions::StartNewRaidEvent(UserProfile& user, const std::string& eventId,
                                      int32_t seededTokens) {
  user.Info().lastAllianceRaidEventParticipated = eventId;
  // Set and not Add, so tokens left from an earlier event don't carry over: 3 left and 5 seeded
  // make 5. The harvest time below restarts with them.
  user.resources.Set(config::ResourceType::AllianceRaidToken, seededTokens);
  user.profileExtra.allianceRaidTokenHarvestTime = DateTimeToUnixMs(user.Context().Now());
}

void PlayerActions::FinishUpgradeTroopStage(UserProfile& user, const std::string& troopId,
                                            int64_t /*timestamp*/) {
  const config::TroopTemplate* reached = FinishTroopStage(user, troopId);
  // A null result means that no troop was reached, and then nothing is shown.
  if (reached) user.Context().Ui().ShowTroopUpgrade(*reached);
}

void PlayerActions::UnlockWorkshopSlot(UserProfile& user, int32_t slot) {
  const std::vector<config::Resource>& prices = user.Context().Data().Globals().workshopSlots;
  user.Troops().ApplyUnlockSlot(slot);
  // The slot is an index into the price list. With three prices, slots 0 to 2 are charged, and a
  // slot outside the list is unlocked without a charge.
  if (slot >= 0 && static_cast<size_t>(slot) < prices.size()) user.resources.Spend(prices[slot]);
}

void PlayerActions::UpgradeTroopInstant(UserProfile& user, const std::string& troopId) {
  vorn::UpgradeTroopInstant(user, troopId);
}

void PlayerActions::RemoveExpiredPowerCore(UserProfile& user, std::shared_ptr<PowerCore> core) {
  user.PowerCores().RemoveLimitedTimePowerCore(core);
}

PlayerActions& ActionsFor(const PlayerProfile& profile) {
  // One instance serves the copies of profiles. It is the base class itself, so an override that
  // the client installs in the context isn't run for them.
  static PlayerActions unsent;
  return profile.IsSessionUser() ? profile.Context().Actions() : unsent;
}

}  // namespace vorn
