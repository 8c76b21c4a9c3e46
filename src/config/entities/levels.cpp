/*
 * Steps through the levels of troop and building lines, which GameData hands out as lists by the
 * id of the line. Levels are found by their number, not by their place in the list. The step to
 * the next level is shared by both kinds and can hold back hidden levels, and the search for the
 * highest level repeats that step until it gives nothing.
 */
#include "config/entities/levels.h"

#include "config/entities/entity_common.h"
#include "config/game_data.h"
#include "records/config/combat.h"
#include "records/config/entity.h"

namespace vorn {
namespace {

template <class Level>
const Level* FindLevel(const std::vector<const Level*>& line, int64_t level) {
  // Candidates are read without a check, so the list must not hold nulls.
  for (const Level* candidate : line) {
    if (candidate->level == level) return candidate;
  }
  return nullptr;
}

template <class Level>
const Level* NextLevel(const std::vector<const Level*>& line, const Level& from, bool showHidden) {
  // Widened before the addition, so that the highest int32_t can't overflow.
  const Level* next = FindLevel(line, int64_t{from.level} + 1);
  // The tag is looked for on the next level, not on the one stepped from. A missing next level
  // stays null either way.
  return next && !showHidden && HasTag(next, "hidden") ? nullptr : next;
}

}  // namespace

const config::TroopTemplate* GetTroopLevel(const GameData& data,
                                           const config::TroopUpgradePath* upgradePath,
                                           int32_t level) {
  return upgradePath ? FindLevel(data.TroopLevels(upgradePath->id), level) : nullptr;
}

const config::TroopTemplate* GetMaxTroopLevel(const GameData& data,
                                              const config::TroopUpgradePath* upgradePath) {
  return upgradePath ? data.MaxTroopLevel(upgradePath->id) : nullptr;
}

const config::TroopTemplate* GetNextLevel(const GameData& data,
                                          const config::TroopTemplate* troop) {
  return FindNextTroopLevel(data, troop, true);
}

const config::BuildingTemplate* FindNextBuildingLevel(const GameData& data,
                                                      const config::BuildingTemplate* building,
                                                      bool showHidden) {
  // Comes before the lookup, so an obstacle has no next level whatever its line holds.
  if (!building || building->type == config::BuildingType::Obstacle) return nullptr;
  const config::BuildingUpgradePath* line = building->buildingUpgradePath();
  return NextLevel(data.BuildingLevels(line ? std::string_view(line->id) : ""), *building,
                   showHidden);
}

const config::TroopTemplate* FindNextTroopLevel(const GameData& data,
                                                const config::TroopTemplate* troop,
                                                bool showHidden) {
  if (!troop) return nullptr;
  // Uses the id stored in the troop, so the link to the line needn't be resolved.
  return NextLevel(data.TroopLevels(troop->troopUpgradePath_id), *troop, showHidden);
}

const config::EntityTemplate* FindNextLevel(const GameData& data,
                                            const config::EntityTemplate* entity, bool showHidden) {
  if (const auto* building = veskel::As<config::BuildingTemplate>(entity)) {
    return FindNextBuildingLevel(data, building, showHidden);
  }
  // An entity that is neither building nor troop arrives here as null and gets null back.
  return FindNextTroopLevel(data, veskel::As<config::TroopTemplate>(entity), showHidden);
}

const config::EntityTemplate* FindMaxLevel(const GameData& data,
                                           const config::EntityTemplate* entity) {
  // Each step raises the level by one, so the loop ends. It stops at the first gap or hidden
  // level: with levels 1, 2, 3 and 5, starting from 1 gives 3. A null entity is returned as it is.
  const config::EntityTemplate* highest = entity;
  while (const auto* next = FindNextLevel(data, highest, false)) highest = next;
  return highest;
}

}  // namespace vorn
