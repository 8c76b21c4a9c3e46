// What the player's rules do on their own account, as commands: each is applied and sent.
#pragma once

#include "model/context/player_actions.h"

namespace vorn {

// A reference is all this header holds, so the declaration is enough; the source file includes the
// full type.
class OnlineState;

// Many methods leave the UserProfile unnamed because the commands work from the OnlineState given
// at construction. A profile other than that session's would therefore be ignored by them.
class OnlinePlayerActions : public PlayerActions {
 public:
  explicit OnlinePlayerActions(OnlineState& online) : online_(online) {}

  // ---- Records of the profile that the server keeps ----
  void UpdateSwitches(UserProfile& user) override;
  // Like the other updates of this group, it takes its values from the profile, which must be
  // changed beforehand.
  void UpdateDisabledNotifications(PlayerProfile& user) override;
  void UpdateRateGame(PlayerProfile& user) override;
  void UpdatePushNotificationTimes(PlayerProfile& user) override;
  void UpdateRoosters(UserProfile& user) override;

  // ---- The player ----
  void UpdatePlayerLevel(UserProfile&, const config::PlayerLevel& current,
                         const config::PlayerLevel& next) override;
  // The quest comes as its config template; the profile parameter plays no part.
  void CompleteQuest(UserProfile&, const config::QuestTemplate& quest) override;
  void SetPersonalFlag(UserProfile&, const config::PersonalFlag& flag) override;

  // ---- Battles ----
  void UpdatePreviousBattleSetup(PlayerProfile& profile) override;
  void ReconcileAttacks(UserProfile&) override;
  void ReconcileEliteStage(UserProfile&, const config::ContestTemplate& contest,
                           const config::ContestStage& stage) override;
  // Goes through a port of the online state, not through the command queue.
  void StartCampaign(PlayerCampaignNode& node) override;

  // ---- Rewards from the server ----
  void ClaimReward(UserProfile&, std::shared_ptr<commands::RewardTO> reward,
                   std::function<void(const commands::VornServiceResp&)> onResponse) override;
  // Needs a reward that isn't null, and offers no callback for the outcome.
  void StashReward(UserProfile&, std::shared_ptr<commands::RewardTO> reward) override;

  // ---- Purchases ----
  void SetInAppPurchaseTimelines(UserProfile&,
                                 const std::vector<model::TimelineStatusTO>& timers) override;
  void RequestMachineLearnedBundle(UserProfile&) override;
  void FreeTopup(UserProfile&) override;

  // ---- Contests and points events ----
  void NudgeContest(UserProfile&, const std::string& contestId,
                    const config::ContestTemplate& contest,
                    const config::ContestStage& stage) override;
  void StartNewRaidEvent(UserProfile&, const std::string& eventId, int32_t seededTokens) override;
  void RequestRaidBaseStats(UserProfile&, const std::string& eventId) override;
  // `done` gets null if the request fails or the reply holds no entry for the player. It must not
  // be empty, as it is called untested.
  Subscription RequestMyAllianceLeaderboardEntry(
      UserProfile&, const std::string& eventId,
      std::function<void(const model::MyAllianceLeaderboardEntryTO*)> done) override;
  // Follows the same rule for `done`: null stands for failure as well as for a missing
  // leaderboard.
  Subscription RequestEventContributions(
      UserProfile&, const std::string& allianceId, const std::string& eventId,
      std::function<void(const model::LeaderboardDataTO*)> done) override;

  // ---- The base ----
  void BuyResource(UserProfile&, const config::Resource& bought, const config::Resource& spent,
                   const std::string& transactionId, const std::string& itemId) override;
  // `building` is looked up in the home base of `user`, so here the profile does count. An unknown
  // number does nothing.
  void PayToSkipBuildingWork(UserProfile& user, int32_t building,
                             const std::string& transactionId) override;

  // ---- Alliances ----
  void ClaimMembership(UserProfile&, const std::string& allianceId) override;
  void LeaveAllianceAfterKick(UserProfile&) override;
  // `done` gets false for a refusal by the server as well as for a failed request.
  Subscription GetAllianceMembers(Alliance& alliance, std::function<void(bool)> done) override;

  // ---- The army ----
  void FinishUpgradeTroopStage(UserProfile&, const std::string& troopId,
                               int64_t timestamp) override;
  void UnlockWorkshopSlot(UserProfile&, int32_t slot) override;
  void UpgradeTroopInstant(UserProfile&, const std::string& troopId) override;
  // The number isn't used in this implementation.
  void RefreshSquadSlotUnlocks(UserProfile&, int32_t) override;
  void RemoveExpiredPowerCore(UserProfile&, std::shared_ptr<PowerCore> core) override;

 private:
  // Not owned: it must outlive this object.
  OnlineState& online_;
};

}  // namespace vorn
