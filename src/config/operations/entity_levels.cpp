/*
 * Works out ids of entity templates and finds their neighbours within a building or troop line.
 * Ids are handled purely as text, whereas levels are looked up in the lists that GameData keeps
 * for each upgrade path. Those lookups compare the level numbers of the records, so they don't
 * depend on how an id is spelled or on the order of a list.
 */
#include "config/operations/entity_levels.h"

#include <algorithm>
#include <charconv>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/text/split.h"
#include "records/net/model.h"

namespace vorn {

using veskel::As;

namespace {

template <class Level>
const Level* FindLevel(const std::vector<const Level*>& levels, int64_t level) {
  // The list holds pointers, so Find returns a pointer to a pointer, which is null when nothing
  // fits.
  const auto* found = Find(levels, [level](const Level* each) { return each->level == level; });
  return found ? *found : nullptr;
}

}  // namespace

std::string_view GetId(const config::EntityTemplate* entity) {
  if (!entity) return {};
  if (const auto* building = As<config::BuildingTemplate>(entity)) return building->id;
  if (const auto* troop = As<config::TroopTemplate>(entity)) return troop->id;
  if (const auto* projectile = As<config::ProjectileTemplate>(entity)) return projectile->id;
  if (const auto* combiner = As<config::CombinerLevelTemplate>(entity)) return combiner->id;
  // All other kinds of template share this text, so it can't tell two of them apart.
  return "com.tavrin.vorn.config.EntityTemplate";
}

std::string_view GetIdPrefix(std::string_view id) {
  const size_t sign = id.rfind('-');
  if (sign == std::string_view::npos) return id;
  // The sign stays on the number, since from_chars reads a minus: "mortar-2" is parsed as -2. Trim
  // drops blanks after the digits.
  const std::string_view number = Trim(id.substr(sign));
  const char* end = number.data() + number.size();
  int32_t level = 0;
  const auto parsed = std::from_chars(number.data(), end, level);
  // The whole rest must be a number that fits an int32_t. "mortar-x", or an id that ends in the
  // bare sign, comes back uncut. The result is a view into the caller's text and must not outlive
  // it.
  return parsed.ec == std::errc() && parsed.ptr == end ? id.substr(0, sign) : id;
}

std::string GetIdLevel(std::string_view idPrefix, int32_t level) {
  return std::string(idPrefix) + '-' + std::to_string(level);
}

bool SameUpgradePath(std::string_view id1, std::string_view id2) {
  return GetIdPrefix(id1) == GetIdPrefix(id2);
}

const config::EntityTemplate* GetFirstLevelOfEntity(const GameData& data,
                                                    const config::EntityTemplate* entity) {
  const auto* building = As<config::BuildingTemplate>(entity);
  if (building && building->buildingUpgradePath()) {
    // The first level is the one numbered 1, not the first in the list; a line without it gives
    // null.
    return FindLevel(data.BuildingLevels(building->buildingUpgradePath_id), 1);
  }
  const auto* troop = As<config::TroopTemplate>(entity);
  if (troop && troop->troopUpgradePath()) {
    return FindLevel(data.TroopLevels(troop->troopUpgradePath_id), 1);
  }
  return nullptr;
}

const config::BuildingTemplate* GetBuildingLevel(const GameData& data,
                                                 const config::BuildingUpgradePath& upgradePath,
                                                 int32_t level) {
  return FindLevel(data.BuildingLevels(upgradePath.id), level);
}

const config::BuildingTemplate* GetMaxBuildingLevel(
    const GameData& data, const config::BuildingUpgradePath& upgradePath) {
  const auto& levels = data.BuildingLevels(upgradePath.id);
  // The levels needn't be sorted. Of several with the same highest number, the first is taken.
  const auto highest =
      std::max_element(levels.begin(), levels.end(),
                       [](const auto* a, const auto* b) { return a->level < b->level; });
  return highest == levels.end() ? nullptr : *highest;
}

const config::BuildingTemplate* GetNextLevel(const GameData& data,
                                             const config::BuildingTemplate& building) {
  const config::BuildingUpgradePath* upgradePath = building.buildingUpgradePath();
  // Only the very next number counts: after level 3 a line that goes on with 5 gives null, as does
  // the last level.
  return upgradePath ? FindLevel(data.BuildingLevels(upgradePath->id), int64_t{building.level} + 1)
                     : nullptr;
}

std::optional<int32_t> GetUsersCurrentTechniqueLevel(const model::TroopLevelTO* troop) {
  if (!troop) return {};
  // A stored 0 stands for level 1.
  return troop->techniqueLevel == 0 ? 1 : troop->techniqueLevel;
}

}  // namespace vorn
