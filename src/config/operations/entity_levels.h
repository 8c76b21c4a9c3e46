// Entity templates by their id and as the levels of one building or troop line.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "records/forward.h"

namespace vorn {

class GameData;

// Empty without a template.
std::string_view GetId(const config::EntityTemplate* entity);

// The id of a level is that of its line, a minus sign and the level: "mortar-2".
std::string_view GetIdPrefix(std::string_view id);  // the id itself if it ends in no level
// Nobody needs these two yet: levels are found by their records.
std::string GetIdLevel(std::string_view idPrefix, int32_t level);
bool SameUpgradePath(std::string_view id1, std::string_view id2);

// Null for what has no levels.
const config::EntityTemplate* GetFirstLevelOfEntity(const GameData& data,
                                                    const config::EntityTemplate* entity);

// The first building of that line and level; null when there is none.
const config::BuildingTemplate* GetBuildingLevel(const GameData& data,
                                                 const config::BuildingUpgradePath& upgradePath,
                                                 int32_t level);
const config::BuildingTemplate* GetMaxBuildingLevel(const GameData& data,
                                                    const config::BuildingUpgradePath& upgradePath);
const config::BuildingTemplate* GetNextLevel(const GameData& data,
                                             const config::BuildingTemplate& building);

// The technique level of a troop that the player owns, nothing for one that the player doesn't.
// Nobody asks for it yet.
std::optional<int32_t> GetUsersCurrentTechniqueLevel(const model::TroopLevelTO* troop);

}  // namespace vorn
