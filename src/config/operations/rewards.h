// Questions about rewards and the chests they come from.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "records/forward.h"

namespace vorn {

class GameData;

// How many chests, boosters or power cores it gives; 1 for any other reward, and for none.
int64_t GetQuantity(const config::BaseReward* reward);

// Whether two rewards are the same item, which is then shown once with a count.
bool CanAggregate(const config::BaseReward* a, const config::BaseReward* b);
bool CanAggregateWithSource(const config::BaseReward* a, const config::BaseReward* b);

// The first chest that goes by that id, be it its own, its kind's or that of its kind in one of the
// factions; null when there is none.
const config::ClientChestTemplate* GetClientChestTemplateFromChestId(const GameData& data,
                                                                     std::string_view chestId);

bool IsFromSupplyDrop(const GameData& data, const config::BaseReward& reward);

// Whether the chest has a fixed set of rewards, each given once.
bool IsBoxGacha(const config::ClientChestTemplate* chest);

// What the reward unlocks for a player of that faction: the troop of the other faction gives way to
// its rival, unless the reward keeps it. Null when the reward names no troop, or the config lacks
// the one that it would be.
const config::TroopUpgradePath* GetTroopUpgradePath(const config::TroopUnlockReward& reward,
                                                    const config::FactionConfig* userFaction);

// What analytics record of a reward that the player received. `duplicateTroop` is the troop that it
// stands in for because the player had it already, or empty.
std::map<std::string, std::string> GetAwardEventParameters(const config::BaseReward* reward,
                                                           std::string_view duplicateTroop);

}  // namespace vorn
