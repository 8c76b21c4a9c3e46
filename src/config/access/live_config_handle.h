// The handle of the live config: what the operators change while the game runs. It is never cached
// on the device, and only a later copy takes the place of the one in use.
#pragma once

#include <string>
#include <vector>

#include "config/access/config_handle.h"
#include "records/config/live.h"

namespace vorn {

class ClientFeatureFlags;
struct PlayerPort;

class LiveConfigHandle : public ConfigHandle<liveconfig::LiveConfig> {
 public:
  LiveConfigHandle(const ConfigFolders& folders, const ConfigSource& source,
                   ConfigHandle<GameData>& game, const ClientFeatureFlags& features,
                   const PlayerPort& player);

  // Takes a copy that came from the game service, but never in the middle of a battle.
  void ReceiveUpdate(liveconfig::LiveConfig liveConfig);
  bool ShouldUpdateConfig(const liveconfig::LiveConfig& liveConfig);
  // That of the copy that still waits, else Version(): or each reply would bring it again.
  const std::string& VersionForServer() { return waiting_.empty() ? Version() : waiting_; }
  void Reset();  // what waits, too: a session that has ended never takes it

  bool TimeLimitedBundlesEnabled() const;
  bool PointsEventsEnabled() const;
  bool TimeLimitedChestsEnabled() const;

  // The chests on sale now in a part of the shop. `shopFaction` is the faction that it belongs to,
  // or null.
  std::vector<const liveconfig::TimeLimitedChest*> GetChestsToShow(
      const config::FactionConfig* shopFaction);

 private:
  bool ShouldChestBeDisplayed(const liveconfig::TimeLimitedChest& chest,
                              const config::FactionConfig* shopFaction) const;

  ConfigHandle<GameData>& game_;
  const ClientFeatureFlags& features_;
  const PlayerPort& player_;
  std::string waiting_;
};

}  // namespace vorn
