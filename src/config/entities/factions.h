// The player factions: which one something belongs to, its counterpart in the other one, and the
// entries of lists that differ by faction.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "records/forward.h"

namespace vorn {

class GameData;
struct QueryEnv;

enum class Factions : uint8_t { Neutral, Lumarch, Vorthane };

// Neutral for no faction and for those that aren't a player's.
Factions ResolveFaction(const config::FactionConfig* faction);
Factions ResolveFaction(const config::TroopTemplate* troop);

// Null for Neutral.
const config::FactionConfig* GetFactionConfig(const GameData& data, Factions faction);

// Raid bases are shown in a faction of their own.
bool IsRaidFaction(const config::FactionConfig* faction);

// ---- Counterparts ----
// What belongs to the faction already is its own counterpart, and so is what has no rival.

// A line whose identity has no faction gives its rival.
const config::TroopUpgradePath* GetEquivalentUpgradePathForFaction(
    const config::TroopUpgradePath* upgradePath, const config::FactionConfig* faction);

// A troop without a faction stays. Null when the rival line lacks the troop's level.
const config::TroopTemplate* GetEquivalentTroopForFaction(const GameData& data,
                                                          const config::TroopTemplate* troop,
                                                          const config::FactionConfig* faction);

// The same, but then the troop itself.
const config::TroopTemplate* TroopForFaction(const GameData& data,
                                             const config::TroopTemplate* troop,
                                             const config::FactionConfig* faction);

// ---- Lists with an entry for each faction ----
// The first entry of the faction counts; null when there is none.

// Empty when there is none.
std::string_view ResolveId(const std::vector<config::FactionPrefab>& entries,
                           const config::FactionConfig* faction);
const config::MavelAsset* Resolve(const QueryEnv& env,
                                  const std::vector<config::FactionPrefab>& entries,
                                  const config::FactionConfig* faction);
const config::ScalingSprite* Resolve(const std::vector<config::FactionScalingSprite>& sprites,
                                     const config::FactionConfig* faction);
const config::FactionSceneBundle* Resolve(const std::vector<config::FactionSceneBundle>& entries,
                                          const config::FactionConfig* faction);

// For the user's faction. Without a user the backup or, if there is none, the first entry.
const config::MavelAsset* ResolveForUser(const QueryEnv& env,
                                         const std::vector<config::FactionPrefab>& entries,
                                         const config::MavelAsset* backup = nullptr);

}  // namespace vorn
