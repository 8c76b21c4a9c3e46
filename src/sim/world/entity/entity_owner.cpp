/*
 * Keeps the running state of one player in a world: totals that move as entities come and go, and
 * values that are worked out when needed and then kept. The handlers for added, finished and
 * removed entities adjust the totals, empty the storage caps concerned and pass the news on to
 * listeners. An emptied cap is filled again by the next Tick or by GetResourceCap, whichever comes
 * first and applies to its type. Builder counts follow another path: they stay until
 * InvalidateBuilderCounts is called, whatever the handlers do. Key buildings are checked for
 * removal at each lookup instead.
 */
#include "sim/world/entity/entity_owner.h"

#include <algorithm>

#include "config/game_data.h"
#include "config/operations/resources.h"
#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "model/context/model_context.h"
#include "model/events/points_event_config.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_profile.h"
#include "sim/battle/setups/world_session.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/host/world_host.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

using config::BuildingTemplate;
using config::ResourceType;

// Over the buildings of all owners.
template <class Amount>
int64_t SumOverBuildings(const TileWorld& world, Amount amountOf) {
  // Summed in 64 bits so that many large amounts can't overflow on the way; callers narrow the
  // total with Saturate.
  int64_t sum = 0;
  world.Entities().ForEachBuilding([&](const EntityBuilding& building) {
    sum += amountOf(building);
    return true;
  });
  return sum;
}

// A building under construction offers no room, which is why its completion has to empty the caps
// again. Stones are looked up first because they have a field of their own, whatever resource type
// the building stores. Negative amounts count as 0.
int32_t RoomIn(const EntityBuilding& building, ResourceType type) {
  if (building.BeingBuilt()) return 0;
  const BuildingTemplate& level = building.Template();
  if (type == ResourceType::Stones) return std::max<int32_t>(0, level.extraStoneCap);
  return level.resourceStorageType == type ? std::max<int32_t>(0, level.resourceStorageAmount) : 0;
}

// Judged by the template's hp and not by current health, so a unit that died still passes on
// removal and troopCount_ falls by the one it rose.
bool CountsAsTroop(const TileEntity& entity) {
  return entity.IsUnit() && entity.Template().hp > 0;
}

}  // namespace

EntityOwner::EntityOwner(const GameData& data, WorldPlayerInfo& playerInfo)
    : playerInfo_(playerInfo) {
  // The first entry for a type wins: a resource that is both capped and a shard keeps the per-tick
  // refresh of the first loop.
  const auto addCap = [&](ResourceType type, bool refreshedEachTick) {
    if (!FindCap(type)) storageCaps_.push_back({type, refreshedEachTick, std::nullopt});
  };
  for (const config::ResourceTemplate& resource : data.resourceTemplates) {
    if (resource.capped) addCap(resource.type, true);
  }
  addCap(ResourceType::Stones, false);
  addCap(ResourceType::Spark, false);
  for (const config::ResourceTemplate& resource : data.resourceTemplates) {
    if (resource.isShard) addCap(resource.type, false);
  }
}

void EntityOwner::Tick(float) {
  // Must come before the refresh. That raises events, and a listener that changes the base again
  // calls InvalidateCap, which turns ticking back on; switching it off afterwards would lose that
  // request.
  SetTicking(false);
  for (StorageCap& cap : storageCaps_) {
    if (cap.refreshedEachTick && !cap.amount) RefreshStorageCap(cap);
  }
}

bool EntityOwner::IsUserPlayer() const {
  return &playerInfo_ == World().Setup().UserPlayer();
}

const config::FactionConfig* EntityOwner::Faction() const {
  // A home base outlasts the player's choice of a side.
  if (World().Setup().isUserHomeworld && playerInfo_.profile) {
    return playerInfo_.profile->Faction().Faction();
  }
  if (playerInfo_.faction) return playerInfo_.faction;
  const config::FactionConfig* users = World().Settings().env.userFaction;
  // Without a user's faction the null is returned as it is, before rivalFaction() can be called on
  // it.
  return !users || IsUserPlayer() ? users : users->rivalFaction();
}

// ---- What he has ----

TileEntity* EntityOwner::KeyBuilding(config::BuildingType type) const {
  // At most one building is kept per type. A removed one is dropped and the search starts over.
  // Finding nothing is not remembered, so asking for a type that isn't there walks the buildings
  // each time.
  TileEntity** known = Find(keyBuildings_, [&](const TileEntity* building) {
    return building->TemplateAsBuilding()->type == type;
  });
  if (known && !(*known)->IsRemoved()) return *known;
  if (known) keyBuildings_.erase(known);
  TileEntity* found = FindBuildingType(type);
  if (found) keyBuildings_.push_back(found);
  return found;
}

int32_t EntityOwner::CastleLevel() const {
  const TileEntity* castle = Castle();
  return castle ? castle->Template().level : 1;
}

TileEntity* EntityOwner::FindBuildingType(config::BuildingType type) const {
  TileEntity* found = nullptr;
  World().Entities().ForEachTargetableBuilding([&](const EntityBuilding& building) {
    if (building.Template().type == type) found = &building.Entity();
    return !found;
  });
  return found;
}

// Adds up the targetable buildings of all owners once, then answers from the kept number. A change
// in buildings shows after InvalidateBuilderCounts.
int32_t EntityOwner::NumBuilders() const {
  if (!numBuilders_) {
    numBuilders_ = Saturate(SumOverBuildings(World(), [](const EntityBuilding& building) {
      return building.Entity().Targetable() ? building.Template().providesBuilder : 0;
    }));
  }
  return *numBuilders_;
}

// Unlike NumBuilders this doesn't ask whether the building is targetable: work in progress ties up
// its builders either way.
int32_t EntityOwner::NumBuildersInUse() const {
  if (!numBuildersInUse_) {
    numBuildersInUse_ = Saturate(SumOverBuildings(World(), [](const EntityBuilding& building) {
      return building.WorkInProgress() ? building.Template().requiresBuilder : 0;
    }));
  }
  return *numBuildersInUse_;
}

void EntityOwner::InvalidateBuilderCounts() {
  numBuilders_.reset();
  numBuildersInUse_.reset();
}

// ---- Storage ----

EntityOwner::StorageCap* EntityOwner::FindCap(ResourceType type) {
  return Find(storageCaps_, [&](const StorageCap& cap) { return cap.type == type; });
}

int32_t EntityOwner::GetResourceCap(ResourceType type) {
  StorageCap* cap = FindCap(type);
  // -1 keeps "no cap" apart from a real cap of 0.
  if (!cap) return -1;
  // Asked anew each time: the number of raid tokens depends on the event that is running.
  if (const auto fixed = FixedCap(type)) return *fixed;
  while (!cap->amount) RefreshStorageCap(*cap);  // whoever is told of it may change the base
  return *cap->amount;
}

// Of the types whose cap no building changes.
std::optional<int32_t> EntityOwner::FixedCap(ResourceType type) const {
  const GameData& data = World().Data();
  switch (type) {
    case ResourceType::Stones:
      return std::nullopt;
    case ResourceType::Spark:
      return data.Globals().maximumSpark;
    case ResourceType::CombinerSpark1:
    case ResourceType::CombinerSpark2:
    case ResourceType::CombinerSpark3:
    case ResourceType::CombinerSpark4:
      return data.Globals().maximumCombinerSpark1;
    case ResourceType::AllianceRaidToken:
      return World().Host().Context().PointsEvents().GetAllianceRaidTokenCap();
    default:
      if (IsShard(data, type)) return data.Globals().maximumSpark;
      return std::nullopt;
  }
}

void EntityOwner::RefreshStorageCap(StorageCap& cap) {
  cap.amount = FixedCap(cap.type);
  // A fixed amount is stored without raising an event.
  if (cap.amount) return;
  const bool isStones = cap.type == ResourceType::Stones;
  const int64_t room = SumOverBuildings(
      World(), [&](const EntityBuilding& building) { return RoomIn(building, cap.type); });
  // Stored before the event, so that a listener asking for the cap gets the new number instead of
  // starting another refresh. With a global stonesCap of 1000 and two buildings adding 200 each,
  // stones come to 1400; other types start from 0.
  cap.amount = Saturate(room + (isStones ? World().Data().Globals().stonesCap : 0));
  (isStones ? stoneCapChanged : storageCapChanged).Raise();
}

void EntityOwner::InvalidateCap(ResourceType type) {
  if (StorageCap* cap = FindCap(type)) {
    cap->amount.reset();
    SetTicking(true);
  }
}

// One building can affect both caps, so the two checks are independent.
void EntityOwner::CheckBuildingCaps(const BuildingTemplate& building) {
  if (building.resourceStorageAmount > 0) InvalidateCap(building.resourceStorageType);
  if (building.extraStoneCap > 0) InvalidateCap(ResourceType::Stones);
}

// ---- What happens to his entities ----

void EntityOwner::OnOwnedEntityAdded(TileEntity& entity) {
  if (const BuildingTemplate* building = entity.TemplateAsBuilding()) {
    // Totals and caps are settled before the event, so listeners already see the new state.
    buildingsMana_ += building->mana;
    CheckBuildingCaps(*building);
  }
  if (CountsAsTroop(entity)) ++troopCount_;
  ownedEntityAdded.Raise(entity);
}

void EntityOwner::OnOwnedEntityRemoved(TileEntity& entity) {
  if (const BuildingTemplate* building = entity.TemplateAsBuilding()) {
    buildingsMana_ -= building->mana;
    CheckBuildingCaps(*building);
  }
  if (CountsAsTroop(entity)) --troopCount_;
  // Logs deaths, not units that were merely taken off the map.
  if (entity.IsUnit() && entity.Uid() != 0 && entity.Status().Dead()) {
    const Vector3& center = entity.CenterPosition();
    World().WorldSession().RecordLog("TD:{} {},{}", entity.Id(), LogNumber(center.x, 2),
                                     LogNumber(center.y, 2));
  }
  ownedEntityRemoved.Raise(entity);
}

void EntityOwner::OnOwnedBuildingFinishedBuild(EntityBuilding& building) {
  CheckBuildingCaps(building.Template());
  ownedBuildingFinished.Raise(building);
}

std::string GetName(const QueryEnv& env, const EntityOwner* owner) {
  return owner ? owner->PlayerInfo().name : env.texts->Tran("name-unknown", {}, "Unknown", true);
}

}  // namespace vorn
