// The levels of building and troop lines. Those of buildings by line and number, see
// config/operations/entity_levels.h.
//
// A line with the tag "hidden" has levels that the player isn't to see coming yet.
#pragma once

#include <cstdint>

#include "records/forward.h"

namespace vorn {

class GameData;

// Null for an unknown line or level.
const config::TroopTemplate* GetTroopLevel(const GameData& data,
                                           const config::TroopUpgradePath* upgradePath,
                                           int32_t level);
const config::TroopTemplate* GetMaxTroopLevel(const GameData& data,
                                              const config::TroopUpgradePath* upgradePath);

// Hidden or not.
const config::TroopTemplate* GetNextLevel(const GameData& data, const config::TroopTemplate* troop);

// Null at the top. Obstacles have no next level.
const config::BuildingTemplate* FindNextBuildingLevel(const GameData& data,
                                                      const config::BuildingTemplate* building,
                                                      bool showHidden);
const config::TroopTemplate* FindNextTroopLevel(const GameData& data,
                                                const config::TroopTemplate* troop,
                                                bool showHidden);

// For buildings and troops, the result being of the same kind. Others have no levels to step to.
const config::EntityTemplate* FindNextLevel(const GameData& data,
                                            const config::EntityTemplate* entity, bool showHidden);

// The level that upgrades lead to in the end; of a hidden line, the entity itself.
const config::EntityTemplate* FindMaxLevel(const GameData& data,
                                           const config::EntityTemplate* entity);

}  // namespace vorn
