// The way to the config databases for the client's screens and commands:
//
//   const config::TroopTemplate* troop = Config::Shared().GetTroopById(id);
//
// What runs without a client, above all a battle, is handed the GameData that it works with.
#pragma once

#include <cassert>
#include <string>

#include "config/access/config_handle.h"
#include "config/access/game_config_handle.h"
#include "config/access/live_config_handle.h"
#include "config/access/player_port.h"
#include "config/features/client_feature_flags.h"
#include "config/game_data.h"

namespace vorn {

struct GameFeatures;

class Config {
 public:
  // The packaged databases take the place of the cached ones if those are to be dropped: after an
  // update of the application, and when the last login with them came to no end.
  Config(const ConfigFolders& folders, bool dropsCached);
  ~Config() { instance_ = nullptr; }
  Config(const Config&) = delete;
  Config& operator=(const Config&) = delete;

  // The one that the program made at its start.
  static Config& Instance() {
    assert(instance_);
    return *instance_;
  }

  PlayerPort player;
  ClientFeatureFlags clientFeatures;

  GameConfigHandle gameHandle;
  ConfigHandle<langconfig::LangConfig> langHandle;
  ConfigHandle<newsconfig::NewsConfig> newsHandle;
  ConfigHandle<assetbundlesconfig::AssetBundlesConfig> assetBundlesHandle;
  LiveConfigHandle liveHandle;

  static const GameData& Shared() { return Instance().gameHandle.Data(); }
  static const GameData& SharedBaked() { return Instance().gameHandle.BakedConfig(); }

  // What `find` gives of the game config or, when that is null, of its packaged copy. So null must
  // mean "not found here", and never "no".
  template <class Find>
  static auto GetSharedOrBaked(Find find) {
    const auto* found = find(Shared());
    return found ? found : find(SharedBaked());
  }

  // For linking records that come in messages.
  static const veskel::VeskelRoot& Root() { return Shared().Root(); }

  static const config::Globals& Globals() { return Shared().Globals(); }
  static const config::BattleConfig& WorldConfig() { return Shared().WorldConfig(); }
  static const config::FeatureConfig& Features() { return Shared().Features(); }
  static const config::UIConfig& UIConfig() { return Shared().UIConfig(); }
  static const config::VFXNodeConfig& VFXNodeConfig() { return Shared().VFXNodeConfig(); }

  static const langconfig::LangConfig& LangConfig() { return Instance().langHandle.Data(); }
  static const newsconfig::NewsConfig& NewsConfig() { return Instance().newsHandle.Data(); }
  static const assetbundlesconfig::AssetBundlesConfig& AssetBundlesConfig() {
    return Instance().assetBundlesHandle.Data();
  }
  static const liveconfig::LiveConfig& LiveConfig() { return Instance().liveHandle.Data(); }

  static bool IsFeatureEnabled(ClientFeatureType type) {
    return Instance().clientFeatures.IsFeatureEnabled(Shared(), type);
  }

 private:
  static inline Config* instance_ = nullptr;
};

// Tells the databases that came with the application from those of another build.
std::string DigestPackagedConfigs(const Folder& packaged);

// The campaign level that a new player's home base starts from. Offline, a tunable can choose the
// one of another tutorial group.
std::string GetDefaultVillageId(const GameData& data, const GameFeatures& tunables,
                                bool mockedComms);

}  // namespace vorn
