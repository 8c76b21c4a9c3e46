// The health of a base before and after a battle, for bases that keep their damage. Walls don't
// count in any sum, nor does a record of a building that the layout lacks.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "records/forward.h"
#include "records/net/health.h"

namespace vorn {

class GameData;
class TileWorld;
class WorldSetup;

// ---- Sums. One for a base without a world; that before the battle is
// WorldSetup::GetPreBattleHealth ----
float SumHealth(const GameData& data, const config::VillageLayout& layout,
                std::span<const commands::BuildingHealthTO> buildings,
                float commands::BuildingHealthTO::*field);
float SumBuildingHealth(const WorldSetup& setup,
                        std::span<const commands::BuildingHealthTO> buildings);
float GetTotalBaseHealth(const WorldSetup& setup);  // of the undamaged base
float GetPostBattleHealth(const TileWorld& world);
float GetDestruction(const TileWorld& world);  // the health that this battle took
// Of the total; 0 for a base without health.
float GetShareOfBaseHealth(const WorldSetup& setup, float health);
float GetDestructionPercentage(const TileWorld& world);  // from 0 to 100
// Whether nothing is left to fight for: when the castle falls, all falls. A base of whose health
// nothing is known is whole.
bool IsDestroyed(const GameData& data, const config::VillageLayout& layout,
                 std::span<const commands::BuildingHealthTO> buildings);
bool IsDestroyed(const WorldSetup& setup);

// ---- Records, in the order of the layout ----
// How the setup has the building; null when it doesn't.
const commands::BuildingHealthTO* FindBuildingHealth(const WorldSetup& setup, uint32_t buildingId);
std::vector<commands::BuildingHealthTO> PopulateBuildingHealthFromWorld(const TileWorld& world);
// The outposts whose troop has come out.
std::vector<commands::OutpostTroopHealthTO> PopulateOutpostPopsFromWorld(const TileWorld& world);

// Gives a new world's buildings the health that the setup has for them. One without any falls in
// the first tick. A raid base of which nothing is known gets the records of an undamaged one.
void ApplyBuildingHealth(TileWorld& world);

}  // namespace vorn
