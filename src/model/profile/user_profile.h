// The profile of the player at this device, with all that only the player's own device knows.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "model/context/delayed_calls.h"
#include "model/context/player_ui.h"
#include "model/profile/player_profile.h"

namespace vorn {

class PlayerCollections;
class PlayerStats;
class UserBoosts;
class UserCampaign;
class UserContests;
class UserEventNews;
class UserEventPoints;
class UserEventPointsRewards;
class UserInventory;
class UserQuests;
class UserRecommendedBundles;
class UserRecords;
class UserRoosterData;
class UserScheduledItems;
class UserTimelines;

class UserProfile : public PlayerProfile {
 public:
  explicit UserProfile(ModelContext& context);
  ~UserProfile() override;

  UserRecords& Records() const { return *records_; }
  UserContests& Contests() const { return *contests_; }
  UserQuests& Quests() const { return *quests_; }
  PlayerStats& Stats() const { return *stats_; }
  UserCampaign& Campaign() const { return *campaign_; }
  UserTimelines& Timelines() const { return *timelines_; }
  UserInventory& Inventory() const { return *inventory_; }
  UserRoosterData& RoosterData() const { return *roosterData_; }
  UserBoosts& Boosts() const { return *boosts_; }
  UserScheduledItems& ScheduledItems() const { return *scheduledItems_; }
  UserEventPoints& EventPoints() const { return *eventPoints_; }
  UserEventNews& EventNews() const { return *eventNews_; }
  UserEventPointsRewards& EventPointsRewards() const { return *eventPointsRewards_; }
  UserRecommendedBundles& RecommendedBundles() const { return *recommendedBundles_; }
  PlayerCollections& Collections() const { return *collections_; }

  // How well the user fights for his power, as the server rates it; see BattleZoneUtils.
  float skillFactor = 1;

  // ---- Where the profile comes from ----
  // From the server, of whose player the device keeps a copy (ModelContext::device.userStore).
  void PopulateFromTO(const model::PlayerTO& to, bool snapshot) override;
  void PopulateFromSync(const commands::RespSync& sync);
  bool IsFilled() const { return isFilled_; }  // by one of these, or by Load

  // Who plays without a server is another player, with a file of his own. He begins as that copy;
  // without one the profile stays without a home base or, if it may be a new one, begins the game.
  // A prototype always begins: with its own base and troops.
  void Load(bool canCreateNew, const config::PrototypeConfig* prototype = nullptr);
  void Save();
  // The battle in which he is, kept with him: otherwise the server does that.
  veskel::Box<commands::PlayerToAttackTO> offlineAttack;

  // The device keeps neither. Nobody asks for it yet.
  static bool IsNewInstall(const ModelContext& context);
  static void Delete(ModelContext& context);  // both

  // ---- What the player may do and has answered ----
  bool CanChangeAllianceFlag() const;

  void ConfirmRateGame();
  void DismissRateGame();
  void ClearRateGame();
  bool HasAlreadyRatedGame() const;

  // No screen asks for these three yet: the stand-in for reminders needs no permission.
  void ConfirmPushNotification();
  void DismissPushNotification();
  bool LastTimeWeAskedUserConfirmedPushRegistration() const;  // whether the last answer was a yes
  void ClearPushNotification();

  // ---- News for him, once he has an eye for it; see PlayerUi ----
  // Nobody but the player at this device is told, and nobody once the profile has ended. So the
  // callback may refer to whatever lasts as long as that.
  void QueueNonBattle(std::function<void()> callback, std::string_view id = {},
                      PlayerUi::Priority priority = PlayerUi::Priority::Standard);
  void QueueHomeBase(std::function<void()> callback, std::string_view id = {},
                     PlayerUi::Priority priority = PlayerUi::Priority::Standard);
  // Likewise for an answer that comes later.
  std::function<void()> WhileAlive(std::function<void()> callback) const;

  // The switches go to the server once, at the end of the frame.
  void SendSwitches();
  // The server is about to be polled for news.
  void OnPrePollNotification();

  // Experience from the work on a building, to show it there: how much, and the building's id.
  Event<int32_t, int32_t> buildingXpEarned;

  void SetWorld(std::unique_ptr<HomeWorld> world) override;

 protected:
  void OnAllianceMembershipChanged(AllianceMember* previous) override;

 private:
  void BeginGame(const config::PrototypeConfig* prototype);
  void HandleResourceChanged(config::ResourceType type, int32_t total, int32_t change);

  UserRecords* records_;
  UserContests* contests_;
  UserQuests* quests_;
  PlayerStats* stats_;
  UserCampaign* campaign_;
  UserTimelines* timelines_;
  UserInventory* inventory_;
  UserRoosterData* roosterData_;
  UserBoosts* boosts_;
  UserScheduledItems* scheduledItems_;
  UserEventPoints* eventPoints_;
  UserEventNews* eventNews_;
  UserEventPointsRewards* eventPointsRewards_;
  UserRecommendedBundles* recommendedBundles_;
  PlayerCollections* collections_;

  bool isFilled_ = false;
  Subscription resourcesChanged_;
  Subscription buildingFinished_;
  DelayedCalls::Ticket sendSwitches_;
  const std::shared_ptr<const bool> alive_ = std::make_shared<bool>(true);  // last, to end first
};

}  // namespace vorn
