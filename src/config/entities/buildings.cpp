/*
 * Answers questions about building templates by reading config records. Tags and radii come
 * through the accessors of entity_common, which take them from the building's upgrade path, so
 * templates on one path share them. Types, levels and widths are the template's own.
 */
#include "config/entities/buildings.h"

#include <algorithm>

#include "config/entities/building_tags.h"
#include "config/entities/entity_common.h"
#include "config/entities/query_env.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "records/config/combat.h"
#include "records/config/entity.h"

namespace vorn {

using config::BuildingType;

// The order decides: a template that both produces and stores is Production, because storage is
// looked at last. With a production resource but a rate of 0 and a storage of 500, it is Storage.
BuildingType GetBuildingType(const config::BuildingTemplate& building) {
  if (building.type != BuildingType::UndefinedBuildingType) return building.type;
  if (HasTag(&building, BuildingTags::Castle)) return BuildingType::Castle;
  if (!building.charges.empty()) return BuildingType::Chargable;
  if (building.productionResource != config::ResourceType::NA &&
      building.productionResourcePerSec > 0) {
    return BuildingType::Production;
  }
  return building.resourceStorageAmount < 1 ? BuildingType::Default : BuildingType::Storage;
}

bool IsWall(const config::EntityTemplate* entity) {
  const auto* building = veskel::As<config::BuildingTemplate>(entity);
  return building &&
         (HasTag(building, BuildingTags::Wall) || building->id == Constants::WALL_SLAVE_ID);
}

bool ObscuresPathFinding(const config::BuildingTemplate& building) {
  // At width 3 the radius must be at least 1.5. A building without common data has radius 1, which
  // is enough up to width 2.
  return GetPhysicalRadius(&building) >= static_cast<float>(building.width) * 0.5f;
}

bool ProvidesShuttles(const config::BuildingTemplate* building) {
  return building && !building->providesShuttles().empty();
}

const config::BuildingTemplate* FindCastle(const GameData& data, int32_t level) {
  return Find(data.buildings, [level](const config::BuildingTemplate& building) {
    return building.level == level && HasTag(&building, BuildingTags::Castle);
  });
}

int32_t GetMaxBuildingCountAtCastle(const config::BuildingUpgradePath& upgradePath,
                                    int32_t castleLevel) {
  const auto& maximum = upgradePath.maximumPerCastleLevel;
  // Also keeps `size() - 1` below from wrapping around.
  if (maximum.empty()) return 0;
  const auto level = static_cast<size_t>(std::max(castleLevel, 0));
  // The castle level is the index, and levels past the end use the last entry. With {1, 2, 4},
  // level 1 gives 2, level 7 gives 4 and level -1 gives 1.
  return maximum[std::min(level, maximum.size() - 1)];
}

const config::BuildingInfoTemplate* FindInfoTemplate(const QueryEnv& env, BuildingType type) {
  if (type == BuildingType::UndefinedBuildingType) type = BuildingType::Default;
  const auto* found = env.GetSharedOrBaked([type](const GameData& data) {
    return Find(data.buildingInfoTemplates,
                [type](const config::BuildingInfoTemplate& info) { return info.type == type; });
  });
  // The recursion is at most one step deep, since a search for Default returns what it found, even
  // null.
  return found || type == BuildingType::Default ? found
                                                : FindInfoTemplate(env, BuildingType::Default);
}

}  // namespace vorn
