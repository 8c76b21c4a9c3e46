/*
 * Turns a base's layout and its health records into sums, shares and the question of whether the
 * base has fallen. The records come from the setup, as the base stood before the battle, or are
 * read from a world's entities, as it stands now, and destruction is the difference of the two
 * sums. ApplyBuildingHealth goes the other way, from the setup into the entities, and fills in the
 * setup's records where a base that counts health has none yet. The sums after it rely on those
 * records.
 */
#include "sim/battle/setups/results/building_health.h"

#include <algorithm>

#include "config/entities/building_tags.h"
#include "config/entities/buildings.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/world/buildings/troop_assignable_building.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

using commands::BuildingHealthTO;

// Records carry a signed id and the layout an unsigned one. The cast here undoes the one made when
// a record is written, so both sides compare as the same type.
bool IsAbout(const BuildingHealthTO& record, uint32_t buildingId) {
  return static_cast<uint32_t>(record.buildingId) == buildingId;
}

bool Counts(const GameData& data, const config::VillageLayout& layout,
            const BuildingHealthTO& record) {
  const config::LayoutEntity* entity =
      Find(layout.entities, [&](const auto& to) { return IsAbout(record, to.id); });
  // A record knows just the id of the placed building. What kind it is, and so whether it is a
  // wall, has to come from the template that the layout names.
  const auto* building = entity ? data.GetBuildingById(entity->entityId) : nullptr;
  return building && !IsWall(building);
}

}  // namespace

// The member pointer picks what is added up. With records of 100 of 300 and 0 of 200, `health`
// gives 100 and `totalHealth` gives 500.
float SumHealth(const GameData& data, const config::VillageLayout& layout,
                std::span<const BuildingHealthTO> buildings, float BuildingHealthTO::*field) {
  float sum = 0;
  for (const BuildingHealthTO& record : buildings) {
    if (Counts(data, layout, record)) sum += record.*field;
  }
  return sum;
}

float SumBuildingHealth(const WorldSetup& setup, std::span<const BuildingHealthTO> buildings) {
  return SumHealth(setup.Data(), setup.layout, buildings, &BuildingHealthTO::health);
}

float GetTotalBaseHealth(const WorldSetup& setup) {
  return SumHealth(setup.Data(), setup.layout, setup.buildingHealth,
                   &BuildingHealthTO::totalHealth);
}

float GetPostBattleHealth(const TileWorld& world) {
  return SumBuildingHealth(world.Setup(), PopulateBuildingHealthFromWorld(world));
}

float GetDestruction(const TileWorld& world) {
  // Turns negative when the world holds more health than the setup recorded; without any records
  // the first term is 0.
  return world.Setup().GetPreBattleHealth() - GetPostBattleHealth(world);
}

float GetShareOfBaseHealth(const WorldSetup& setup, float health) {
  const float total = GetTotalBaseHealth(setup);
  return total > 0 ? health / total : 0;
}

float GetDestructionPercentage(const TileWorld& world) {
  // Measured against the undamaged base: 400 before, 100 after and a total of 500 give 300 / 500,
  // or 60. A base that starts at 400 of 500 can thus reach 80 at most.
  return std::clamp(GetShareOfBaseHealth(world.Setup(), GetDestruction(world)), 0.0f, 1.0f) * 100;
}

bool IsDestroyed(const GameData& data, const config::VillageLayout& layout,
                 std::span<const BuildingHealthTO> buildings) {
  const config::LayoutEntity* castle = Find(layout.entities, [&](const auto& to) {
    return HasTag(data.GetBuildingById(to.entityId), BuildingTags::Castle);
  });
  if (!castle) {
    // Without a castle the sum decides. An empty list also sums to 0, so it has to be ruled out
    // first.
    return !buildings.empty() && SumHealth(data, layout, buildings, &BuildingHealthTO::health) <= 0;
  }
  const BuildingHealthTO* left =
      Find(buildings, [=](const auto& to) { return IsAbout(to, castle->id); });
  // A castle without a record counts as standing, whatever the other records say.
  return left && left->health <= 0;
}

bool IsDestroyed(const WorldSetup& setup) {
  return IsDestroyed(setup.Data(), setup.layout, setup.buildingHealth);
}

const BuildingHealthTO* FindBuildingHealth(const WorldSetup& setup, uint32_t buildingId) {
  return Find(setup.buildingHealth, [=](const auto& to) { return IsAbout(to, buildingId); });
}

std::vector<BuildingHealthTO> PopulateBuildingHealthFromWorld(const TileWorld& world) {
  std::vector<BuildingHealthTO> records;
  for (const config::LayoutEntity& to : world.Setup().layout.entities) {
    if (to.type != config::LayoutEntityType::Building) continue;
    const TileEntity* entity = world.Entities().GetEntityById(to.id);
    const BuildingHealthTO* before = FindBuildingHealth(world.Setup(), to.id);
    // A building whose entity is gone gets 0 health but keeps its record, so it still counts as
    // lost.
    records.push_back({.buildingId = static_cast<int32_t>(to.id),
                       .health = entity ? entity->Status().Health() : 0,
                       .totalHealth = before ? before->totalHealth : 0});
  }
  return records;
}

std::vector<commands::OutpostTroopHealthTO> PopulateOutpostPopsFromWorld(const TileWorld& world) {
  std::vector<commands::OutpostTroopHealthTO> records;
  for (const config::LayoutEntity& to : world.Setup().layout.entities) {
    if (to.type != config::LayoutEntityType::Building) continue;
    const TileEntity* entity = world.Entities().GetEntityById(to.id);
    const auto* outpost = entity ? entity->FindComponent<TroopAssignableBuilding>() : nullptr;
    if (!outpost || !outpost->TroopSpawned() || !outpost->GetAssignedTroop()) continue;
    records.push_back({.buildingId = static_cast<int32_t>(to.id),
                       .health = static_cast<float>(outpost->GetAssignedTroop()->hp)});
  }
  return records;
}

void ApplyBuildingHealth(TileWorld& world) {
  WorldSetup& setup = world.Setup();
  if (setup.buildingHealth.empty() && world.Rules().countsHealth) {
    setup.buildingHealth = PopulateBuildingHealthFromWorld(world);
    // The setup's list was still empty while the records were made, so their totals came out as 0.
    // The health that the entities have now becomes the total.
    for (BuildingHealthTO& record : setup.buildingHealth) record.totalHealth = record.health;
    return;
  }
  for (const config::LayoutEntity& to : setup.layout.entities) {
    const BuildingHealthTO* record = FindBuildingHealth(setup, to.id);
    TileEntity* entity = record ? world.Entities().GetBuildingEntityById(to.id) : nullptr;
    // A building without a record keeps the health it was created with.
    if (!entity) continue;
    if (record->health <= 0) entity->Status().blockMana = true;  // it gave its own when it fell
    entity->Status().SetHealth(record->health);
  }
}

}  // namespace vorn
