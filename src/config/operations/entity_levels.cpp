#include "config/operations/entity_levels.h"

#include <algorithm>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "records/net/model.h"

namespace vorn {

using veskel::As;

namespace {

template <class Level>
const Level* FindLevel(const std::vector<const Level*>& levels, int32_t level) {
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
  return "com.tavrin.vorn.config.EntityTemplate";
}

const config::EntityTemplate* GetFirstLevelOfEntity(const GameData& data,
                                                    const config::EntityTemplate* entity) {
  const auto* building = As<config::BuildingTemplate>(entity);
  if (building && building->buildingUpgradePath()) {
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
  const auto highest =
      std::max_element(levels.begin(), levels.end(),
                       [](const auto* a, const auto* b) { return a->level < b->level; });
  return highest == levels.end() ? nullptr : *highest;
}

const config::BuildingTemplate* GetNextLevel(const GameData& data,
                                             const config::BuildingTemplate& building) {
  const config::BuildingUpgradePath* upgradePath = building.buildingUpgradePath();
  return upgradePath ? GetBuildingLevel(data, *upgradePath, building.level + 1) : nullptr;
}

std::optional<int32_t> GetUsersCurrentTechniqueLevel(const model::TroopLevelTO* troop) {
  if (!troop) return {};
  return troop->techniqueLevel == 0 ? 1 : troop->techniqueLevel;
}

}  // namespace vorn
