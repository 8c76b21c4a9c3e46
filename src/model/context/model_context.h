// What the player's rules stand on: the config, the clock and the user, and their three ways out to
// the program around them. As it stands it serves a headless program.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "config/features/client_feature_flags.h"
#include "config/features/game_features.h"
#include "foundation/time/date_time.h"
#include "model/context/delayed_calls.h"
#include "model/context/device_facts.h"
#include "model/context/model_events.h"
#include "model/context/model_ports.h"

namespace vorn {

class AllianceRegistry;
class ChatsManager;
class GameData;
class NotificationsManager;
class PointsEventConfig;
class PredicateCache;
class UserProfile;

class ModelContext {
 public:
  // The data and the tunables outlive the context, and the context every profile made with it.
  explicit ModelContext(const GameData& data,
                        const GameFeatures& tunables = GameFeatures::Defaults());
  ~ModelContext();
  ModelContext(const ModelContext&) = delete;
  ModelContext& operator=(const ModelContext&) = delete;

  // ---- The program around ----
  DeviceFacts device;
  ModelEvents events;
  ModelPorts ports;

  PlayerUi& Ui() const { return *ports.ui; }
  // Changes of the player that the server must hear of. They are in force when the call returns.
  PlayerActions& Actions() const { return *ports.actions; }

  // ---- The config, its switches and the tunables ----
  const GameData& Data() const { return *data_; }
  void SetData(const GameData& data);  // when newer config has come

  // What the operators change while the game runs; empty until one is set. Each one that was set
  // outlives the context.
  const liveconfig::LiveConfig& Live() const { return *live_; }
  void SetLive(const liveconfig::LiveConfig& live);
  const PointsEventConfig& PointsEvents() const { return *pointsEvents_; }

  bool IsFeatureEnabled(ClientFeatureType type) const;
  ClientFeatureFlags clientFeatures;
  const GameFeatures& features;
  bool skipBuildingRequirements = false;  // for developers

  // ---- Time ----
  DateTime Now() const { return now(); }
  std::function<DateTime()> now;  // the server's clock
  DelayedCalls delayed;           // the owner of the context advances it every frame

  // ---- The player at this device ----
  UserProfile* user = nullptr;  // null before the login and in a headless program
  // Where he is in the client; null for nowhere in particular.
  const config::ClientContext* ClientContext() const { return clientContext_; }
  void SetClientContext(const config::ClientContext* context);
  // When a script last made the client believe that he fought; see SetFakeBattleTime.
  DateTime fakeBattleTime;
  // Of his purchase under way, if it has one; see PlayerActions.
  std::string transactionId;

  // ---- What the server and other players have told him ----
  NotificationsManager& Notifications() const { return *notifications_; }
  ChatsManager& Chat() const { return *chat_; }

  // ---- What all profiles share ----
  AllianceRegistry& Alliances() const { return *alliances_; }
  PredicateCache& Predicates() const { return *predicates_; }
  uint64_t profilesMade = 0;

 private:
  const GameData* data_;
  const liveconfig::LiveConfig* live_;
  std::unique_ptr<PointsEventConfig> pointsEvents_;
  const config::ClientContext* clientContext_ = nullptr;
  std::unique_ptr<AllianceRegistry> alliances_;
  std::unique_ptr<PredicateCache> predicates_;
  std::unique_ptr<NotificationsManager> notifications_;
  std::unique_ptr<ChatsManager> chat_;
};

}  // namespace vorn
