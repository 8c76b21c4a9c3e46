// What the rules of the player do on their own account and the server must hear of. The change is
// in force when the call returns. These only make the change; the client's commands also send it,
// unless the profile is a copy (see PlayerProfile::IsSessionUser).
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "records/forward.h"

namespace vorn {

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

  // ---- Purchases: the transaction id ties the analytics events of one of them together ----
  virtual void BuyResource(UserProfile& user, const config::Resource& bought,
                           const config::Resource& spent, const std::string& transactionId,
                           const std::string& itemId);
  virtual void FreeTopup(UserProfile& user);
  virtual void PayToSkipBuildingWork(UserProfile&, int32_t /*building*/,
                                     const std::string& /*transactionId*/) {}

  // ---- The army ----
  virtual void FinishUpgradeTroopStage(UserProfile& user, const std::string& troopId,
                                       int64_t timestamp);
  virtual void UnlockWorkshopSlot(UserProfile& user, int32_t slot);
  virtual void UpgradeTroopInstant(UserProfile& user, const std::string& troopId);
  virtual void RemoveExpiredPowerCore(UserProfile& user, std::shared_ptr<PowerCore> core);
};

}  // namespace vorn
