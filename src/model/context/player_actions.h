// What the rules of the player do on their own account and the server must hear of. The change is
// in force when the call returns. These only make the change; the client's commands also send it,
// unless the profile is a copy (see PlayerProfile::IsSessionUser).
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "foundation/collections/event.h"
#include "records/forward.h"

namespace vorn {

class Alliance;
class PlayerCampaignNode;
class PlayerProfile;
class PowerCore;
class UserProfile;

class PlayerActions {
 public:
  virtual ~PlayerActions() = default;

  // ---- Records of the profile that the server keeps: nothing to change here ----
  virtual void UpdateSwitches(UserProfile&) {}
  virtual void UpdateDisabledNotifications(PlayerProfile&) {}
  virtual void UpdatePreviousBattleSetup(PlayerProfile&) {}
  virtual void UpdateRateGame(PlayerProfile&) {}
  virtual void UpdatePushNotificationTimes(PlayerProfile&) {}
  virtual void UpdateRoosters(UserProfile&) {}
  virtual void RefreshSquadSlotUnlocks(UserProfile&, int32_t newSquadSlotCount);
  virtual void RequestMachineLearnedBundle(UserProfile&) {}

  // ---- The player ----
  virtual void SetPersonalFlag(UserProfile& user, const config::PersonalFlag& flag);
  virtual void UpdatePlayerLevel(UserProfile& user, const config::PlayerLevel& current,
                                 const config::PlayerLevel& next);
  virtual void CompleteQuest(UserProfile& user, const config::QuestTemplate& quest);
  virtual void SetInAppPurchaseTimelines(UserProfile& user,
                                         const std::vector<model::TimelineStatusTO>& timers);
  virtual void ReconcileAttacks(UserProfile& user);
  virtual void StartCampaign(PlayerCampaignNode&) {}  // its battle

  // ---- Rewards from the server ----
  // With `onResponse` the claim goes out at once, and that gets the reply, or an empty one without.
  virtual void ClaimReward(UserProfile& user, std::shared_ptr<commands::RewardTO> reward,
                           std::function<void(const commands::VornServiceResp&)> onResponse);
  virtual void StashReward(UserProfile& user, std::shared_ptr<commands::RewardTO> reward);

  // ---- Purchases: the transaction id ties the analytics events of one of them together ----
  virtual void BuyResource(UserProfile& user, const config::Resource& bought,
                           const config::Resource& spent, const std::string& transactionId,
                           const std::string& itemId);
  virtual void FreeTopup(UserProfile& user);
  virtual void PayToSkipBuildingWork(UserProfile&, int32_t /*building*/,
                                     const std::string& /*transactionId*/) {}

  // ---- Alliances ----
  // An application was approved. The user is a member once the server has answered.
  virtual void ClaimMembership(UserProfile& user, const std::string& allianceId);
  virtual void LeaveAllianceAfterKick(UserProfile& user);
  // See AllianceMembers::Load.
  virtual Subscription GetAllianceMembers(Alliance&, std::function<void(bool)> done);

  // ---- Contests ----
  // Asks whether the stage is over. The answer comes as a notification.
  virtual void NudgeContest(UserProfile&, const std::string& /*contestId*/,
                            const config::ContestTemplate&, const config::ContestStage&) {}
  // A day of the elite mode is over and takes its honour.
  virtual void ReconcileEliteStage(UserProfile& user, const config::ContestTemplate& contest,
                                   const config::ContestStage& day);

  // ---- Points events ----
  virtual void StartNewRaidEvent(UserProfile& user, const std::string& eventId,
                                 int32_t seededTokens);
  // The reply goes to UserEventPoints::InitAllianceRaidBaseStats.
  virtual void RequestRaidBaseStats(UserProfile&, const std::string& /*eventId*/) {}
  // `done` is called once while the subscription lasts; with null when there is no answer.
  virtual Subscription RequestMyAllianceLeaderboardEntry(
      UserProfile&, const std::string& /*eventId*/,
      std::function<void(const model::MyAllianceLeaderboardEntryTO*)> done) {
    done(nullptr);
    return {};
  }
  virtual Subscription RequestEventContributions(
      UserProfile&, const std::string& /*allianceId*/, const std::string& /*eventId*/,
      std::function<void(const model::LeaderboardDataTO*)> done) {
    done(nullptr);
    return {};
  }

  // ---- The army ----
  virtual void FinishUpgradeTroopStage(UserProfile& user, const std::string& troopId,
                                       int64_t timestamp);
  virtual void UnlockWorkshopSlot(UserProfile& user, int32_t slot);
  virtual void UpgradeTroopInstant(UserProfile& user, const std::string& troopId);
  virtual void RemoveExpiredPowerCore(UserProfile& user, std::shared_ptr<PowerCore> core);
};

// Those of the context for the session's user; for a copy, those that only make the change.
PlayerActions& ActionsFor(const PlayerProfile& profile);

}  // namespace vorn
