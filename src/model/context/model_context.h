// What the player's state needs of the program around it. The session of an online client fills it
// in; as it stands it serves a headless program: the game's rules apply, nothing is shown or sent.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "config/features/client_feature_flags.h"
#include "config/features/game_features.h"
#include "foundation/collections/event.h"
#include "foundation/time/date_time.h"
#include "model/context/delayed_calls.h"
#include "records/forward.h"
#include "records/item_store.h"

namespace vorn {

class AllianceRegistry;
class GameData;
class HomeWorld;
class PlayerProfile;
class PlayerActions;
class PlayerUi;
class PredicateCache;
class RequirementWorld;
class UserProfile;

class ModelContext {
 public:
  // Both the data and the context outlive every profile made with them.
  explicit ModelContext(const GameData& data);
  ~ModelContext();
  ModelContext(const ModelContext&) = delete;
  ModelContext& operator=(const ModelContext&) = delete;

  // ---- The config ----
  const GameData& Data() const { return *data_; }
  void SetData(const GameData& data);  // when newer config has come
  Event<> configChanged;

  // ---- The player at this device ----
  UserProfile* user = nullptr;  // null before the login and in a headless program
  // The user's profile was filled from this record, which also holds settings of the device.
  Event<const model::PlayerTO&> userFilled;
  // Where the device keeps a copy of the profile; none: there is no copy.
  std::optional<veskel::ProtobufPersistence> userStore;

  // Builds the home base of a layout. None: profiles stay without one.
  std::function<std::unique_ptr<HomeWorld>(const config::VillageLayout&, PlayerProfile&)>
      makeHomeWorld;

  uint64_t profilesMade = 0;  // of all players

  // Where the player is in the client; null for nowhere in particular.
  const config::ClientContext* ClientContext() const { return clientContext_; }
  void SetClientContext(const config::ClientContext* context);
  Event<> clientContextChanged;

  // ---- Time ----
  DateTime Now() const { return now(); }
  std::function<DateTime()> now;  // the server's clock
  DelayedCalls delayed;           // the owner of the context advances it every frame

  // ---- Switches and tunables ----
  bool IsFeatureEnabled(ClientFeatureType type) const;
  ClientFeatureFlags clientFeatures;
  GameFeatures features;

  // Whether a switch that differs between servers and builds is on for this client.
  std::function<bool(const std::vector<config::EnvironmentBool>&)> resolve = [](const auto&) {
    return false;
  };

  bool skipBuildingRequirements = false;  // for developers

  // ---- The device ----
  std::string appVersion;  // "2.14.3"
  std::string country;     // two letters; empty when it is unknown
  config::DevicePlatform platform = config::DevicePlatform::UnknownPlatform;

  // ---- Contests and events ----
  std::function<config::ContestStageType(config::ContestType)> contestStage = [](auto) {
    return config::ContestStageType::ContestStageNone;
  };
  // Whether the stage of the elite mode lets honour grow no further.
  std::function<bool()> isHonourCapped = [] { return false; };
  // How many raid tokens the event lets a player have; 0 outside of one.
  std::function<int32_t()> raidTokenCap = [] { return 0; };

  // ---- What requirements ask of layers above ----
  const RequirementWorld* shownWorld = nullptr;  // the world on the screen, if any
  // Until the next raid token, during an event that sets it. None: as the game's constants say.
  std::function<int32_t()> raidTokenRechargeSeconds;
  // When a script last made the client believe that the player fought; see SetFakeBattleTime.
  DateTime fakeBattleTime;
  Event<> fakeBattleTimeSet;
  // Of the purchase under way, if it has one; see PlayerActions.
  std::string transactionId;

  // ---- The rest of the client ----
  PlayerUi& Ui() const { return *ui_; }
  void SetUi(std::unique_ptr<PlayerUi> ui);
  // Changes of the player that the server must hear of. They are in force when the call returns.
  PlayerActions& Actions() const { return *actions_; }
  void SetActions(std::unique_ptr<PlayerActions> actions);
  AllianceRegistry& Alliances() const { return *alliances_; }
  PredicateCache& Predicates() const { return *predicates_; }

  Event<const std::string&, const std::map<std::string, std::string>&> analyticsEvent;
  // On the player's platform, for the quest.
  Event<const config::QuestTemplate&> achievementEarned;
  Event<const std::string&> soundEvent;
  Event<const std::string&> soundStopEvent;  // ends what that event began
  Event<const std::string&> bundleWanted;    // an asset bundle that will soon be shown
  Event<const std::string&> avatarWanted;    // likewise an avatar
  Event<> remindersChanged;

 private:
  const GameData* data_;
  const config::ClientContext* clientContext_ = nullptr;
  std::unique_ptr<PlayerUi> ui_;
  std::unique_ptr<PlayerActions> actions_;
  std::unique_ptr<AllianceRegistry> alliances_;
  std::unique_ptr<PredicateCache> predicates_;
};

}  // namespace vorn
