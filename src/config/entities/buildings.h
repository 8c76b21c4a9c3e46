// What kind of building a template is and what it takes part in.
#pragma once

#include <cstdint>
#include <string_view>

#include "records/forward.h"

namespace vorn {

class GameData;
struct QueryEnv;

namespace Constants {
// The id of the hidden parts that a large wall is made of. They count as walls.
inline constexpr std::string_view WALL_SLAVE_ID = "***LargeWallSlave***";
}  // namespace Constants

// The template's own type or, when it leaves that open, what follows from its tags and fields.
config::BuildingType GetBuildingType(const config::BuildingTemplate& building);

bool IsWall(const config::EntityTemplate* entity);

// Whether the building fills its footprint, so that no path leads across.
bool ObscuresPathFinding(const config::BuildingTemplate& building);

bool ProvidesShuttles(const config::BuildingTemplate* building);

const config::BuildingTemplate* FindCastle(const GameData& data, int32_t level);  // or null

// How many buildings of the line a castle of that level allows.
int32_t GetMaxBuildingCountAtCastle(const config::BuildingUpgradePath& upgradePath,
                                    int32_t castleLevel);

// The panels for buildings of the type or, when it has none, for any building.
const config::BuildingInfoTemplate* FindInfoTemplate(const QueryEnv& env,
                                                     config::BuildingType type);

}  // namespace vorn
