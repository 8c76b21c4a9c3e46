/*
 * Creates entities, gives them ids and turns layouts into entities and back. Reading a layout goes
 * through its entries in order: each id is checked and if need be replaced, then the template and
 * owner are looked up, and the entity is created, placed and added to the world. The virtual
 * SetupEntity fills in the components on the way. Lasting ids come from a counter that is set past
 * the largest id of the layout once all entries are read. Resources that can be raided are applied
 * to entities that stand already, so the layout has to be read first.
 */
#include "sim/world/factories/entity_factory.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "config/entities/buildings.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "records/net/model.h"
#include "sim/combat/effects/entity_effects.h"
#include "sim/combat/effects/resource_stealable_effect.h"
#include "sim/world/buildings/stores/entity_resource_storage.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/world_entities.h"
#include "sim/world/world_entity_owners.h"

namespace vorn {
namespace {

constexpr Vector3 kOwnerPosition{-5, -5, 0};
// About half of what int32_t holds, the type in which ids are handed out. The id 1073741824 itself
// is still accepted; one more is replaced.
constexpr uint32_t kLargestIdOfLayout = 1 << 30;  // so many are left for what is still to come

// The ids of a layout, and which of them an entity has got so far.
class LayoutIds {
 public:
  // Copies the ids, so the answers stay those of the layout as it came, even while entries are
  // being given new ids.
  explicit LayoutIds(const config::VillageLayout& layout) {
    ids_.reserve(layout.entities.size());
    for (const config::LayoutEntity& entity : layout.entities) ids_.push_back(entity.id);
    std::ranges::sort(ids_);
    taken_.resize(ids_.size());
  }

  bool Has(uint32_t id) const { return std::ranges::binary_search(ids_, id); }

  // One of the layout's. False when it is taken already.
  bool Take(uint32_t id) {
    // Needs an id that the layout has, or the place may lie past the end. Equal ids share the
    // first place: with 2, 2, 5 the first Take(2) marks place 0, and the second finds it marked
    // and fails.
    const auto place = static_cast<size_t>(std::ranges::lower_bound(ids_, id) - ids_.begin());
    if (taken_[place]) return false;
    taken_[place] = true;
    return true;
  }

 private:
  // Sorted, duplicates included; taken_ runs parallel to it.
  std::vector<uint32_t> ids_;
  std::vector<bool> taken_;
};

}  // namespace

EntityFactory::EntityFactory() {
  slaveTemplate_.id = Constants::WALL_SLAVE_ID;
  slaveTemplate_.level = -1;
  slaveTemplate_.width = 2;
  slaveTemplate_.height = 2;
}

// Only ever raises the counter. With 5 next, reserving 7 makes it 8, and reserving 3 leaves it at
// 5.
void EntityFactory::ReserveId(int32_t id) {
  nextUniqueIndex_ = std::max(nextUniqueIndex_, static_cast<uint32_t>(id) + 1);
}

TileEntity& EntityFactory::Create(const config::EntityTemplate& entityTemplate, EntityOwner& owner,
                                  int32_t id, const config::ShuttleTemplate* shuttle) {
  if (id == 0) id = GenerateWeakId();
  auto& entity = World().New<TileEntity>(World(), entityTemplate, owner, id);
  // Set before SetupEntity, so that the components added there find the parent in place.
  if (owner.HasEntity()) entity.parentEntity = &owner.Entity();
  SetupEntity(entity, shuttle);
  return entity;
}

// The components are added in Create, so before the entity has its position and before the world
// lists it.
TileEntity& EntityFactory::Add(const config::EntityTemplate& entityTemplate, EntityOwner& owner,
                               int32_t id, Vector3 position) {
  TileEntity& entity = Create(entityTemplate, owner, id);
  entity.Position().SetCenterPosition(position);
  World().Entities().Add(entity);
  return entity;
}

// The owner must exist before its entity, as each entity is created with a reference to one; only
// then does it become a component of that entity. The id 0 gives the entity a weak id, so no
// lasting one is used up.
EntityOwner& EntityFactory::CreatePlayerEntity(WorldPlayerInfo& player) {
  auto& owner = World().New<EntityOwner>(World().Data(), player);
  return Add(ownerTemplate_, owner, 0, kOwnerPosition).AddComponent(owner);
}

void EntityFactory::PopulateFromLayoutTO(config::VillageLayout& layout) {
  LayoutIds ids(layout);
  uint32_t largestId = 1;
  for (config::LayoutEntity& to : layout.entities) {
    if (to.type == config::LayoutEntityType::Troop && ShouldIgnoreTroops()) continue;
    // A new id must not be one that a later entry still waits to take, hence the search past every
    // id of the layout. With 1, 2, 2, 5 the second 2 becomes 3, and the counter ends at 6. An id
    // that is too large never reaches Take.
    if (to.id > kLargestIdOfLayout || !ids.Take(to.id)) {
      while (ids.Has(nextUniqueIndex_)) ++nextUniqueIndex_;
      Logger::ErrorCh(LogChannels::TileWorld, 47, "Conflicting entity index", to.id,
                      "reassigned to ->", nextUniqueIndex_, "for a", to.entityId);
      to.id = nextUniqueIndex_++;
    }
    largestId = std::max(largestId, to.id);
    AddEntity(to);
  }
  nextUniqueIndex_ = largestId + 1;
}

// Null tells AddEntity to pass over the entry without an error: the id is unknown, this kind of
// world ignores the building, or the entry is neither troop nor building.
const config::EntityTemplate* EntityFactory::TemplateOf(const config::LayoutEntity& to) const {
  const GameData& data = World().Data();
  if (to.type == config::LayoutEntityType::Troop) return data.GetTroopById(to.entityId);
  if (to.type != config::LayoutEntityType::Building) return nullptr;
  const config::BuildingTemplate* building = data.GetBuildingById(to.entityId);
  return building && !ShouldIgnoreBuilding(*building) ? building : nullptr;
}

void EntityFactory::AddEntity(const config::LayoutEntity& to) {
  const config::EntityTemplate* entityTemplate = TemplateOf(to);
  if (!entityTemplate) return;
  EntityOwner* owner = World().Owners().GetOwner(to.owner);
  // A position of NaN or infinity has no place on the map. The id of a skipped entry stays used,
  // as it was counted before this call.
  if (!owner || !std::isfinite(to.x) || !std::isfinite(to.y)) {
    Logger::ErrorCh(LogChannels::TileWorld, 20, "Skipped layout entity", to.id, "of owner",
                    to.owner, "at", to.x, to.y);
    return;
  }
  Add(*entityTemplate, *owner, static_cast<int32_t>(to.id), {to.x, to.y, 0})
      .PopulateFromLayoutTO(to);
}

config::VillageLayout EntityFactory::PopulateLayoutTO(
    const std::function<bool(const TileEntity&)>& include) const {
  config::VillageLayout layout;
  for (const TileEntity* entity : World().Entities().All()) {
    // An empty `include` takes every entity that can be written to a layout.
    if (entity->CanPopulateLayoutTO() && (!include || include(*entity))) {
      entity->PopulateToLayoutTO(layout.entities.emplace_back());
    }
  }
  return layout;
}

void EntityFactory::ApplyRaidableResources(const model::RaidableTO& raidable) {
  for (const model::RaidableBuildingTO& building : raidable.buildings) {
    TileEntity* const* found = Find(World().Entities().All(), [&](const TileEntity* entity) {
      return entity->Id() == building.buildingId;
    });
    if (!found) {
      Logger::ErrorCh(LogChannels::TileWorld, 20,
                      "Failed to find raidable building id:", building.buildingId);
      continue;
    }
    TileEntity& entity = **found;
    auto* storage = entity.FindComponent<EntityResourceStorage>();
    // A building whose template stores nothing has no storage from its setup, yet may hold
    // something to take, so it gets one here.
    if (!storage) storage = &entity.Add<EntityResourceStorage>();
    for (const config::Resource& held : building.resource) {
      storage->resources.Set(held.type, held.amount);
    }
    entity.Effects().AddEffect(World().New<ResourceStealableEffect>());
  }
}

}  // namespace vorn
