// Resources sit in buildings: how an amount is spread over them, and what a battle took from them.
#pragma once

#include <cstdint>

#include "records/config/enums.h"
#include "records/forward.h"

namespace vorn {

class GameData;
class StoredResources;
class TileWorld;

// Sets what each finished storage for that type holds, as evenly as their sizes allow.
void DistributeResource(TileWorld& world, config::ResourceType type, int32_t amount);

// The loot of a layout: a record for each building that gets some. One may get more than it holds.
model::RaidableTO CreateDistributedRaidable(const GameData& data,
                                            const config::VillageLayout& layout,
                                            config::ResourceType type, int32_t amount,
                                            bool includeMines);
// The same for all types, in the order of the config.
model::RaidableTO CreateDistributedRaidable(const GameData& data,
                                            const config::VillageLayout& layout,
                                            const StoredResources& loot, bool includeMines);

// The loot, which may be null, with what is gone from each building as `stolen`.
model::RaidableTO CreateRaided(const model::RaidableTO* raidable, const TileWorld& world);

// The experience for the buildings that fell; after a win, for all.
int32_t CalculateDestructionXP(const TileWorld& world, bool attackerWon);

}  // namespace vorn
