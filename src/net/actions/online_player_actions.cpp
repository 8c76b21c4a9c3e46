/*
 * Translates the calls of the player's rules into commands on the shared OnlineState. Most methods
 * queue a command and return at once, without a result. The few that need an answer send a request
 * instead and hand the part of the reply that matters to a callback, with null or false standing
 * for failure. Profile updates read their values from the profile passed in, so the caller has to
 * change the profile first and call afterwards.
 */
#include "net/actions/online_player_actions.h"

#include "net/client/refusal.h"
#include "net/commands/alliance/joining_commands.h"
#include "net/commands/alliance/membership_commands.h"
#include "net/commands/army/power_core_commands.h"
#include "net/commands/army/troop_commands.h"
#include "net/commands/battle/audit_commands.h"
#include "net/commands/contests/contest_commands.h"
#include "net/commands/home/building_work_commands.h"
#include "net/commands/home/resource_commands.h"
#include "net/commands/leaderboards/leaderboard_commands.h"
#include "net/commands/offers/offer_commands.h"
#include "net/commands/profile/flag_command.h"
#include "net/commands/profile/player_commands.h"
#include "net/commands/raids/raid_base_commands.h"
#include "net/commands/raids/raid_token_commands.h"
#include "net/commands/rewards/reward_commands.h"
#include "net/commands/session/settings_commands.h"
#include "net/online_state.h"
#include "sim/home/home_base.h"
#include "sim/world/entity/tile_entity.h"

namespace vorn {

// ---- Records of the profile that the server keeps ----

void OnlinePlayerActions::UpdateSwitches(UserProfile& user) {
  // Sends the switches as they stand in the profile now, so a change made after this call needs
  // another one.
  UpdateSwitchesCommand::CreateAndEnqueue(online_, user.profileExtra.switches);
}

void OnlinePlayerActions::UpdateDisabledNotifications(PlayerProfile& user) {
  // Unlike the neighbouring records, this one is read from the SNS preference and not from the
  // extra part of the profile.
  UpdateDisabledNotificationsCommand::CreateAndEnqueue(online_,
                                                       user.snsPreference.disabledNotifications);
}

void OnlinePlayerActions::UpdateRateGame(PlayerProfile& user) {
  const model::ProfileExtraTO& extra = user.profileExtra;
  // The two times and the client version travel together, so changing one of them resends the
  // other two as they are.
  UpdateRateGameCommand::CreateAndEnqueue(online_, extra.rateGameConfirmedTime,
                                          extra.rateGameDismissedTime, extra.rateGameClientVersion);
}

void OnlinePlayerActions::UpdatePushNotificationTimes(PlayerProfile& user) {
  const model::ProfileExtraTO& extra = user.profileExtra;
  // Both times are sent whichever of them has changed, so neither may hold a stale value here.
  UpdatePushNotificationTimesCommand::CreateAndEnqueue(online_, extra.pushNotificationConfirmedTime,
                                                       extra.pushNotificationDismissedTime);
}

void OnlinePlayerActions::UpdateRoosters(UserProfile& user) {
  UpdateRoostersCommand::CreateAndEnqueue(online_, user.profileExtra.roosterData);
}

// ---- The player ----

void OnlinePlayerActions::UpdatePlayerLevel(UserProfile&, const config::PlayerLevel& current,
                                            const config::PlayerLevel& next) {
  UpdatePlayerLevelCommand::CreateAndEnqueue(online_, current, next);
}

void OnlinePlayerActions::CompleteQuest(UserProfile&, const config::QuestTemplate& quest) {
  CompleteQuestCommand::CreateAndEnqueue(online_, quest);
}

void OnlinePlayerActions::SetPersonalFlag(UserProfile&, const config::PersonalFlag& flag) {
  SetPersonalFlagCommand::CreateAndEnqueue(online_, flag);
}

// ---- Battles ----

void OnlinePlayerActions::UpdatePreviousBattleSetup(PlayerProfile& profile) {
  // What is sent is the squad selections stored in the profile; a new choice must be written there
  // before this call.
  UpdatePreviousBattleSetupCommand::CreateAndEnqueue(online_, profile.profileExtra.squadSelections);
}

void OnlinePlayerActions::ReconcileAttacks(UserProfile&) {
  ReconcileAttacksCommand::CreateAndEnqueue(online_);
}

void OnlinePlayerActions::ReconcileEliteStage(UserProfile&, const config::ContestTemplate& contest,
                                              const config::ContestStage& stage) {
  ReconcileEliteStageCommand::CreateAndEnqueue(online_, contest, stage);
}

void OnlinePlayerActions::StartCampaign(PlayerCampaignNode& node) {
  // Starting a campaign needs more than a command, so it is left to a port that the client
  // supplies. That port must be set, as it is called without a test.
  online_.ports.startCampaign(node);
}

// ---- Rewards from the server ----

void OnlinePlayerActions::ClaimReward(
    UserProfile&, std::shared_ptr<commands::RewardTO> reward,
    std::function<void(const commands::VornServiceResp&)> onResponse) {
  // A caller that wants the answer gets a direct request; one that passes an empty function gets
  // the queued command. In both cases the reward is dereferenced, so it must not be null.
  if (onResponse) {
    // The callback is moved into the request and is empty afterwards, so nothing below may use it.
    ClaimRewardCommand::Request(online_, *reward, std::move(onResponse));
  } else {
    ClaimRewardCommand::CreateAndEnqueue(online_, *reward);
  }
}

void OnlinePlayerActions::StashReward(UserProfile&, std::shared_ptr<commands::RewardTO> reward) {
  // The reward is dereferenced without a test: null isn't allowed here either.
  StashRewardCommand::CreateAndEnqueue(online_, *reward);
}

// ---- Purchases ----

void OnlinePlayerActions::SetInAppPurchaseTimelines(
    UserProfile&, const std::vector<model::TimelineStatusTO>& timers) {
  SetInAppPurchaseTimelinesCommand::CreateAndEnqueue(online_, timers);
}

void OnlinePlayerActions::RequestMachineLearnedBundle(UserProfile&) {
  RequestMachineLearnedBundleCommand::Enqueue(online_);
}

void OnlinePlayerActions::FreeTopup(UserProfile&) {
  FreeTopupCommand::CreateAndEnqueue(online_);
}

// ---- Contests and points events ----

void OnlinePlayerActions::NudgeContest(UserProfile&, const std::string& contestId,
                                       const config::ContestTemplate& contest,
                                       const config::ContestStage& stage) {
  NudgeContestCommand::CreateAndEnqueue(online_, contestId, contest, stage);
}

void OnlinePlayerActions::StartNewRaidEvent(UserProfile&, const std::string& eventId,
                                            int32_t seededTokens) {
  StartNewRaidEventCommand::CreateAndEnqueue(online_, eventId, seededTokens);
}

void OnlinePlayerActions::RequestRaidBaseStats(UserProfile&, const std::string& eventId) {
  AllianceRaidBaseStatsCommand::Enqueue(online_, eventId);
}

Subscription OnlinePlayerActions::RequestMyAllianceLeaderboardEntry(
    UserProfile&, const std::string& eventId,
    std::function<void(const model::MyAllianceLeaderboardEntryTO*)> done) {
  // Copies `done`, as the failure handler below needs its own: whichever of the two runs must
  // still have a function to call.
  const auto onResponse = [done](const VornServiceResp& resp) {
    const auto& board = resp.alliancePointsEventLeaderboard;
    // Null reaches the caller in two cases here: the reply has no leaderboard, or it has one
    // without an entry for the player. The pointer leads into the reply, so whoever needs the
    // entry later should copy it during the call.
    done(board ? board->playerEntry.get() : nullptr);
  };
  // With a count of 0 and `myPosition` set, the request is about the player's own entry, the one
  // part of the board that is read above.
  return GetPointsEventTierLeaderboard::Request(online_, eventId, {.count = 0}, /*myPosition=*/true)
      .Then(onResponse, [done] { done(nullptr); });
}

Subscription OnlinePlayerActions::RequestEventContributions(
    UserProfile&, const std::string& allianceId, const std::string& eventId,
    std::function<void(const model::LeaderboardDataTO*)> done) {
  const auto onResponse = [done](const VornServiceResp& resp) {
    // As with the alliance entry, the pointer belongs to the reply, and a missing leaderboard is
    // reported as null.
    done(resp.contributionLeaderboard ? resp.contributionLeaderboard->leaderboard.get() : nullptr);
  };
  // A failed request also ends in `done` with null, so the caller can't tell it from a reply
  // without data, but isn't left waiting.
  return GetPointsEventContributionLeaderboard::Request(online_, allianceId, eventId)
      .Then(onResponse, [done] { done(nullptr); });
}

// ---- The base ----

void OnlinePlayerActions::BuyResource(UserProfile&, const config::Resource& bought,
                                      const config::Resource& spent,
                                      const std::string& transactionId, const std::string& itemId) {
  BuyResourceCommand::CreateAndEnqueue(online_, bought, spent, transactionId, itemId);
}

void OnlinePlayerActions::PayToSkipBuildingWork(UserProfile& user, int32_t building,
                                                const std::string& transactionId) {
  // The rules know the building by its number, the command wants the building itself. If the home
  // base has none with that number, nothing is queued and the caller isn't told.
  if (const TileEntity* entity = FindHomeBuilding(user, building)) {
    PayToSkipBuildingWorkCommand::Enqueue(online_, *entity->Building(), transactionId);
  }
}

// ---- Alliances ----

void OnlinePlayerActions::ClaimMembership(UserProfile&, const std::string& allianceId) {
  ClaimMembershipCommand::CreateAndEnqueue(online_, allianceId);
}

void OnlinePlayerActions::LeaveAllianceAfterKick(UserProfile&) {
  // Uses the kick variant of the command, so that this way out stays apart from leaving by choice.
  LeaveAllianceCommand::EnqueueAfterKick(online_);
}

Subscription OnlinePlayerActions::GetAllianceMembers(Alliance& alliance,
                                                     std::function<void(bool)> done) {
  // A reply may arrive and still be a refusal. `done` gets true only for a reply that wasn't
  // refused; a refusal and a failed request both give false.
  return GetAllianceMembersCommand::Request(online_, alliance)
      .Then([done](const VornServiceResp& resp) { done(!WasRefused(resp)); },
            [done] { done(false); });
}

// ---- The army ----

void OnlinePlayerActions::FinishUpgradeTroopStage(UserProfile&, const std::string& troopId,
                                                  int64_t timestamp) {
  // Begins a sequence and not a single queued command, so the stage shouldn't be taken as finished
  // when this returns.
  FinishUpgradeTroopStageCommand::StartSequence(online_, troopId, timestamp);
}

void OnlinePlayerActions::UnlockWorkshopSlot(UserProfile&, int32_t slot) {
  UnlockWorkshopSlotCommand::CreateAndEnqueue(online_, slot);
}

void OnlinePlayerActions::UpgradeTroopInstant(UserProfile&, const std::string& troopId) {
  UpgradeTroopInstantCommand::CreateAndEnqueue(online_, troopId);
}

void OnlinePlayerActions::RefreshSquadSlotUnlocks(UserProfile&, int32_t) {
  // The number from the interface is dropped: the command gets nothing but the online state.
  RefreshSquadSlotUnlocksCommand::Enqueue(online_);
}

void OnlinePlayerActions::RemoveExpiredPowerCore(UserProfile&, std::shared_ptr<PowerCore> core) {
  RemoveExpiredPowerCoreCommand::Enqueue(online_, core);
}

}  // namespace vorn
