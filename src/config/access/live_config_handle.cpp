/*
 * Takes newer live configs from the game service and decides what of the current one the player
 * may see. An update passes a check of its timestamp, waits in a callback until no battle is on,
 * and is checked again before Set() puts it in use. Meanwhile waiting_ holds its version. The
 * feature queries and the choice of chests read the game config, the feature flags and the player
 * through references, so those must outlive the handle.
 */
#include "config/access/live_config_handle.h"

#include <algorithm>

#include "config/access/player_port.h"
#include "config/entities/faction_ids.h"
#include "config/features/client_feature_flags.h"
#include "config/game_data.h"
#include "config/operations/live_records.h"
#include "config/operations/rewards.h"
#include "foundation/logging/logger.h"
#include "foundation/time/server_time.h"

namespace vorn {

using liveconfig::LiveConfig;
using liveconfig::TimeLimitedChest;

LiveConfigHandle::LiveConfigHandle(const ConfigFolders& folders, const ConfigSource& source,
                                   ConfigHandle<GameData>& game, const ClientFeatureFlags& features,
                                   const PlayerPort& player)
    : ConfigHandle(folders, source, &game), game_(game), features_(features), player_(player) {}

void LiveConfigHandle::ReceiveUpdate(LiveConfig liveConfig) {
  if (!ShouldUpdateConfig(liveConfig)) return;
  Logger::InfoCh(LogChannels::Config, "Received Live Config TO:", liveConfig.version);
  // Must be set before the hand-over: with no player the callback runs at once, and clearing would
  // then come before setting and leave the version behind.
  waiting_ = liveConfig.version;
  player_.whenOutOfBattle([this, update = std::move(liveConfig)]() mutable {
    waiting_.clear();
    // A later one may have come in the meantime.
    if (ShouldUpdateConfig(update)) Set(std::move(update));
  });
}

// Hides the base method, which isn't virtual: a call through a ConfigHandle reference would leave
// waiting_ as it is.
void LiveConfigHandle::Reset() {
  ConfigHandle::Reset();
  waiting_.clear();
}

bool LiveConfigHandle::ShouldUpdateConfig(const LiveConfig& liveConfig) {
  // Without data any copy will do, and Data() isn't made to load. Otherwise an equal timestamp is
  // not enough, so the same copy sent twice is taken once.
  return !HasData() || liveConfig.publishTimestamp > Data().publishTimestamp;
}

bool LiveConfigHandle::TimeLimitedBundlesEnabled() const {
  const GameData& game = game_.Data();
  return features_.IsFeatureEnabled(game, ClientFeatureType::TimeLimitedBundles) &&
         game.UIConfig().timeLimitedBundleDialog();
}

bool LiveConfigHandle::PointsEventsEnabled() const {
  return features_.IsFeatureEnabled(game_.Data(), ClientFeatureType::PointsEvents);
}

bool LiveConfigHandle::TimeLimitedChestsEnabled() const {
  return features_.IsFeatureEnabled(game_.Data(), ClientFeatureType::TimeLimitedChests);
}

// The pointers lead into the current database, which the handle keeps even after a newer one
// replaces it.
std::vector<const TimeLimitedChest*> LiveConfigHandle::GetChestsToShow(
    const config::FactionConfig* shopFaction) {
  std::vector<const TimeLimitedChest*> chests;
  for (const TimeLimitedChest& chest : Data().timeLimitedChests) {
    if (ShouldChestBeDisplayed(chest, shopFaction)) chests.push_back(&chest);
  }
  return chests;
}

bool LiveConfigHandle::ShouldChestBeDisplayed(const TimeLimitedChest& chest,
                                              const config::FactionConfig* shopFaction) const {
  if (!chest.shopChest || chest.liveStatus != liveconfig::LiveStatus::Live) return false;

  if (shopFaction) {
    // In a part of the shop without a faction none of this applies. In Lumarch's part, a chest
    // that requires Vorthane is hidden. One that requires the profile's faction is hidden if the
    // player chose another, but shown while he has chosen none.
    const std::string& required = chest.shopFactionRequired;
    if ((required == Constants::FACTION_LUMARCH_ID || required == Constants::FACTION_VORTHANE_ID) &&
        required != shopFaction->id) {
      return false;
    }
    const config::FactionConfig* chosen = player_.faction();
    if (required == Constants::FACTION_PROFILE_FACTION && chosen && chosen->id != shopFaction->id)
      return false;
  }

  const config::ShopChestItem& item = *chest.shopChest;
  const auto& requirements = item.showRequirements();
  // A null entry counts as met, and so does an empty list.
  if (!std::all_of(requirements.begin(), requirements.end(),
                   [this](const auto* each) { return !each || player_.passes(*each); })) {
    return false;
  }
  if (features_.IsFeatureEnabled(game_.Data(),
                                 ClientFeatureType::AutoCheckBoxGachaRewardsForTimeLimitedChests) &&
      IsBoxGacha(item.clientChest()) && !player_.chestHasRewards(item)) {
    return false;
  }

  return IsWithin(ServerTime::Instance().GetCurrentTime(), chest.startTime, chest.endTime);
}

}  // namespace vorn
