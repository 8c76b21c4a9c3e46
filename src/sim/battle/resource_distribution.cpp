/*
 * Spreads an amount of loot over the buildings that can hold it, and works out after a battle what
 * was stolen and what experience the destruction earns. DistributeResource fills the storages of a
 * live world, while CreateDistributedRaidable does the like for a layout and returns records
 * instead. Both gather candidates and leave the division to ShareOut, which learns from a callback
 * how much each one took. CreateRaided later compares such records with what the world's storages
 * still hold.
 */
#include "sim/battle/resource_distribution.h"

#include <algorithm>
#include <vector>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "model/profile/stored_resources.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/stores/entity_resource_storage.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

constexpr int32_t kLeftOverWarning = 18;

// The answer of a `take` callback. ShareOut subtracts `taken` from the amount, and `isFull`
// removes the candidate from further rounds.
struct Portion {
  int32_t taken;
  bool isFull;
};

// Offers equal shares, from the last candidate to the first, round after round. `take` is called
// with a candidate and the most that it may have. Gives what is left when all are full.
template <class Candidate, class Take>
int32_t ShareOut(int32_t amount, std::vector<Candidate> candidates, Take take) {
  // With 350 to share and capacities of 100 and 300, the share is 175: the last takes 175, the
  // first takes 100 and drops out. The next round offers the remaining 75 to the last, which ends
  // with 250, and nothing is left.
  while (amount > 0 && !candidates.empty()) {
    // The minimum of 1 keeps the loop moving when there are more candidates than units: 2 units
    // among 3 candidates would give a share of 0, but so the last two get 1 each.
    const int32_t share = std::max(1, amount / static_cast<int32_t>(candidates.size()));
    for (size_t i = candidates.size(); amount > 0 && i-- > 0;) {
      const Portion portion = take(candidates[i], std::min(amount, share));
      amount -= portion.taken;
      // Walking backwards makes the erasure harmless, since only candidates already visited in
      // this round move down.
      if (portion.isFull) candidates.erase(candidates.begin() + static_cast<ptrdiff_t>(i));
    }
  }
  return amount;
}

void WarnOfLeftOver(std::string_view failure, int32_t left) {
  if (left <= 0) return;
  Logger::WarnCh(LogChannels::TileWorld, kLeftOverWarning, failure, left, "left over.");
}

bool Stores(const config::BuildingTemplate& building, config::ResourceType type) {
  return building.resourceStorageType == type && building.resourceStorageAmount > 0;
}

bool Produces(const config::BuildingTemplate& building, config::ResourceType type) {
  return building.productionResource == type && building.productionResourceCap > 0;
}

// An entity without a building component counts as finished; one that has it must not be under
// construction.
bool IsFinishedStorage(const TileEntity& entity, config::ResourceType type) {
  const config::BuildingTemplate* building = entity.TemplateAsBuilding();
  return building && entity.Uid() != 0 && Stores(*building, type) &&
         !(entity.Building() && entity.Building()->BeingBuilt());
}

// Finds the building's record or adds one with a zero amount. Only the id is compared, so a
// raidable built with this must be for a single type. The reference holds only until the next
// record is added, as that may move the list.
int32_t& AmountOf(model::RaidableTO& raidable, int32_t buildingId, config::ResourceType type) {
  auto* record =
      Find(raidable.buildings, [&](const auto& each) { return each.buildingId == buildingId; });
  if (!record) {
    record = &raidable.buildings.emplace_back();
    record->buildingId = buildingId;
    record->resource = {{type, 0}};
  }
  return record->resource.front().amount;
}

}  // namespace

void DistributeResource(TileWorld& world, config::ResourceType type, int32_t amount) {
  struct Allocation {
    EntityResourceStorage* storage;
    int32_t capacity;
    int32_t amount = 0;
  };
  // Amounts are worked out here first and written to the storages at the end.
  std::vector<Allocation> allocations;
  for (TileEntity* entity : world.Entities().All()) {
    if (!IsFinishedStorage(*entity, type)) continue;
    auto* storage = entity->FindComponent<EntityResourceStorage>();
    if (!storage) storage = &entity->Add<EntityResourceStorage>();
    allocations.push_back({storage, entity->TemplateAsBuilding()->resourceStorageAmount});
  }

  std::vector<Allocation*> candidates;
  // The pointers are taken only once `allocations` is complete, because its growth would move the
  // elements.
  for (Allocation& allocation : allocations) candidates.push_back(&allocation);
  const int32_t left = ShareOut(amount, std::move(candidates), [](Allocation* to, int32_t offer) {
    const int32_t taken = std::min(offer, to->capacity - to->amount);
    to->amount += taken;
    return Portion{taken, to->amount == to->capacity};
  });
  WarnOfLeftOver("Failed to distribute resource,", left);

  // Storages that got nothing are set as well, so an earlier amount of this type doesn't survive.
  for (const Allocation& each : allocations) each.storage->resources.Set(type, each.amount);
}

model::RaidableTO CreateDistributedRaidable(const GameData& data,
                                            const config::VillageLayout& layout,
                                            config::ResourceType type, int32_t amount,
                                            bool includeMines) {
  struct Holder {
    int32_t id;
    int32_t capacity;
  };
  std::vector<Holder> holders;
  for (const config::LayoutEntity& entity : layout.entities) {
    if (entity.type != config::LayoutEntityType::Building) continue;
    const config::BuildingTemplate* building = data.GetBuildingById(entity.entityId);
    if (building && (Stores(*building, type) || (includeMines && Produces(*building, type)))) {
      // The larger figure serves as capacity whichever test admitted the building: a storage
      // amount of 1000 with a production cap of 0 gives 1000.
      holders.push_back(
          {static_cast<int32_t>(entity.id),
           std::max(building->resourceStorageAmount, building->productionResourceCap)});
    }
  }

  model::RaidableTO raidable;
  const int32_t left = ShareOut(amount, std::move(holders), [&](Holder to, int32_t offer) {
    // What is held can thus pass the capacity. With capacities of 10 and 100 and an amount of 130,
    // the second holder takes 65, the first 10, and the second then takes the remaining 55, ending
    // at 120.
    const int32_t taken = std::min(offer, to.capacity);  // not by the room that is left
    int32_t& held = AmountOf(raidable, to.id, type);
    held += taken;
    return Portion{taken, held >= to.capacity};
  });
  WarnOfLeftOver("Failed to distribute raidable resource,", left);
  return raidable;
}

// Spreads each type on its own and joins the lists without merging, so a building that receives
// two types has two records.
model::RaidableTO CreateDistributedRaidable(const GameData& data,
                                            const config::VillageLayout& layout,
                                            const StoredResources& loot, bool includeMines) {
  model::RaidableTO all;
  for (const config::ResourceTemplate& resource : data.resourceTemplates) {
    const int32_t amount = loot.Get(resource.type);
    if (amount <= 0) continue;
    const auto spread =
        CreateDistributedRaidable(data, layout, resource.type, amount, includeMines);
    all.buildings.insert(all.buildings.end(), spread.buildings.begin(), spread.buildings.end());
  }
  return all;
}

// Counts as stolen whatever is no longer in the storage: of 500 raidable with 120 still held, 380
// are gone. Where the entity or its storage component can't be found, the full amount counts.
// Without a raidable the result is empty.
model::RaidableTO CreateRaided(const model::RaidableTO* raidable, const TileWorld& world) {
  if (!raidable) return {};
  model::RaidableTO raided = *raidable;
  for (model::RaidableBuildingTO& building : raided.buildings) {
    const TileEntity* entity =
        world.Entities().GetEntityById(static_cast<uint32_t>(building.buildingId));
    const auto* storage = entity ? entity->FindComponent<EntityResourceStorage>() : nullptr;
    building.stolen = building.resource;
    if (!storage) continue;
    for (config::Resource& stolen : building.stolen) {
      stolen.amount =
          TruncateToInt(static_cast<double>(stolen.amount) - storage->resources.Get(stolen.type));
    }
  }
  return raided;
}

// After a win every known building of the layout with a reward counts, standing or not. Otherwise
// only those count whose entity is gone or marked as removed, which is why the layout is walked
// rather than the world's entities.
int32_t CalculateDestructionXP(const TileWorld& world, bool attackerWon) {
  const auto hasFallen = [&](uint32_t id, const config::BuildingTemplate& building) {
    // It takes no part in battles.
    if (building.type == config::BuildingType::Shuttle) return false;
    const TileEntity* entity = world.Entities().GetEntityById(id);
    return !entity || entity->IsRemoved();
  };
  double sum = 0;
  for (const config::LayoutEntity& entity : world.Setup().layout.entities) {
    const auto* building =
        entity.building ? world.Data().GetBuildingById(entity.entityId) : nullptr;
    if (building && building->xpReward > 0 && (attackerWon || hasFallen(entity.id, *building))) {
      sum += building->xpReward;
    }
  }
  // The sum is kept as a double and cut to a whole number once, at the end.
  const int32_t xp = TruncateToInt(sum);
  if (world.Settings().trace) Logger::LogCh(LogChannels::Troops, "Total xp from buildings:", xp);
  return xp;
}

}  // namespace vorn
