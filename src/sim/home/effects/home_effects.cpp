/*
 * Turns requests about a home base into changes to its world and to the profile of its player. The
 * overloads that name a building find it through Demanded or check its id by hand, and start to
 * change things once the checks have passed. A job spans two requests: a purchase or upgrade
 * starts the clock and takes the costs in BeginWorkAt, and a finish or a paid skip gives the
 * rewards through Settle, then calls FinishWork. The flag workSettled on the building lies between
 * these two steps and keeps a job from being rewarded twice. Where quests are told of a change,
 * PreStateChange comes after the checks and before the change.
 */
#include "sim/home/effects/home_effects.h"

#include <fmt/core.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>

#include "config/game_data.h"
#include "config/operations/entity_levels.h"
#include "config/operations/resources.h"
#include "foundation/math/rounding.h"
#include "model/army/troops/player_troops.h"
#include "model/context/model_context.h"
#include "model/profile/player_stats.h"
#include "model/profile/user_profile.h"
#include "model/progress/user_quests.h"
#include "model/rewards/user_records.h"
#include "records/net/base_ops.h"
#include "sim/battle/validation/validation_limits.h"
#include "sim/home/home_base.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/entity_building_charges.h"
#include "sim/world/buildings/stores/resource_harvest_entity.h"
#include "sim/world/buildings/troop_assignable_building.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/factories/entity_factory.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

using config::BuildingTemplate;

// The text completes a sentence: a failed check of "has no place" for id 7 throws "Building 7 has
// no place". Code after a call may rely on the condition, since a failure doesn't return.
void Demand(bool holds, std::string_view otherwise, int64_t buildingId) {
  if (!holds) throw std::invalid_argument(fmt::format("Building {} {}", buildingId, otherwise));
}

TileWorld& BaseOf(const UserProfile& user) {
  TileWorld* world = FindHomeTileWorld(user);
  if (!world) throw std::invalid_argument("The player has no home base");
  return *world;
}

// The building of that id, or that component of it.
template <class Component = EntityBuilding>
Component& Demanded(const UserProfile& user, int32_t buildingId) {
  // A negative id is refused even if an entity is found under it. FindComponent may follow the
  // pointer because Demand has thrown on null by then.
  const TileEntity* entity = BaseOf(user).Entities().FindStandingBuilding(buildingId);
  Demand(entity && buildingId >= 0, "doesn't exist", buildingId);
  auto* component = entity->FindComponent<Component>();
  Demand(component, "can't do that", buildingId);
  return *component;
}

// The caller must have started the job on the building first. The job is the template being paid
// for: the target of a purchase or upgrade, or the obstacle itself when it is removed. Its
// duration comes from the config and its start from the request.
void BeginWorkAt(EntityBuilding& building, const BuildingTemplate& job, int64_t startTime,
                 UserProfile& user) {
  building.SetWorkStartTime(job.upgradeSecs, UnixMsToDateTime(startTime));
  user.resources.Spend(job.costs);
  // Raised last, so listeners find both the new start time and the lowered resources.
  user.Context().events.remindersChanged.Raise();
}

// The target must match as well as the id. Otherwise a late request for an earlier job could end
// the one that now runs on the same building.
EntityBuilding& DemandedAtWork(const UserProfile& user, int32_t buildingId,
                               std::string_view targetId) {
  EntityBuilding& building = Demanded(user, buildingId);
  Demand(building.WorkInProgress() && !building.workSettled &&
             GetId(building.UpgradeTarget()) == targetId,
         "has no such work in progress", buildingId);
  return building;
}

// The removal of an obstacle has no target, and so no rewards.
void GiveRewardsOfWork(UserProfile& user, EntityBuilding& building) {
  // Set before any reward is given, so whatever the rewards set off already finds this job closed
  // to DemandedAtWork.
  building.workSettled = true;
  int64_t xp = 0;
  if (const BuildingTemplate* target = building.UpgradeTarget()) {
    // The server sends those that can't be applied here, and they are announced then.
    const auto applied = user.Records().ApplyRewards(
        target->upgradeRewards, {config::RewardSourceType::SrcBuildingUpgrade, target->id});
    user.Records().rewardQueue.EnqueueNoClaim(applied);
    for (const auto& reward : applied) {
      // Adds up applied rewards, not those of the template: XP that is missing from the applied
      // list isn't announced here.
      if (const auto* earned = veskel::As<config::PlayerXPReward>(reward.get())) xp += earned->xp;
    }
  }
  // Raised for a removal too, with 0 XP. The sum is kept in 64 bits until this point.
  user.buildingXpEarned.Raise(Saturate(xp), building.Entity().Id());
}

}  // namespace

// ---- Work on buildings ----

TileEntity& HomeEffects::Apply(UserProfile& user, const commands::ReqBuyBuilding& request) {
  TileWorld& world = BaseOf(user);
  const int32_t id = request.buildingId;
  const BuildingTemplate* bought = user.Context().Data().GetBuildingById(request.targetTemplateId);
  Demand(bought, "is of an unknown kind", id);
  // Zero is refused for a new building, though Demanded would accept it for a standing one.
  Demand(id > 0 && !world.Entities().FindStandingBuilding(id), "can't have that id", id);
  Demand(std::isfinite(request.x) && std::isfinite(request.y), "has no place", id);
  // The member pointer serves as the predicate: entities whose building template is null aren't
  // counted.
  const auto built = std::ranges::count_if(world.Entities().All(), &TileEntity::TemplateAsBuilding);
  // The count is taken before the new one is added. If the limit were 300, 299 buildings would
  // admit another and 300 would not.
  Demand(std::cmp_less(built, ValidationLimits().maxLayoutEntities), "is one too many", id);

  // The id was chosen by whoever made the request, not drawn from this factory just now, so it is
  // reserved before the entity takes it.
  world.Factory().ReserveId(id);
  TileEntity& entity =
      world.Factory().Add(*bought, *world.DefensiveOwner(), id, {request.x, request.y, 0});
  entity.Building()->StartBuilding();
  BeginWorkAt(*entity.Building(), *bought, request.startTime, user);
  return entity;
}

void HomeEffects::Apply(UserProfile& user, const commands::ReqUpgradeBuilding& request) {
  const int32_t id = request.buildingId;
  EntityBuilding& building = Demanded(user, id);
  const bool isRemoval = request.upgradeTargetTemplateId.empty();
  // For a removal the id is empty and this result goes unused. An id that isn't empty but finds no
  // template fails the second check below.
  const BuildingTemplate* target =
      user.Context().Data().GetBuildingById(request.upgradeTargetTemplateId);
  Demand(!building.WorkInProgress(), "has work in progress", id);
  Demand(isRemoval ? building.IsRemovableObstacle() : target != nullptr, "can't become that", id);

  // Quests are told while the building is still as it was, and not at all for a request that was
  // refused above.
  user.Quests().PreStateChange();
  if (isRemoval) {
    building.StartRemove();
  } else {
    building.StartUpgrade(target);
  }
  BeginWorkAt(building, isRemoval ? building.Template() : *target, request.startTime, user);
}

EntityBuilding& HomeEffects::Settle(UserProfile& user, const commands::ReqFinishBuilding& request) {
  EntityBuilding& building =
      DemandedAtWork(user, request.buildingId, request.upgradeTargetTemplateId);
  user.Quests().PreStateChange();
  GiveRewardsOfWork(user, building);
  return building;
}

EntityBuilding& HomeEffects::Settle(UserProfile& user,
                                    const commands::ReqPayToSkipBuilding& request) {
  EntityBuilding& building =
      DemandedAtWork(user, request.buildingId, request.upgradeTargetTemplateId);
  user.Quests().PreStateChange();
  // This price falls with every second, so it is the one that the player saw.
  if (request.spent) user.resources.Spend(*request.spent);
  GiveRewardsOfWork(user, building);
  return building;
}

// The rewards are read from the building's UpgradeTarget, so Settle has to come before FinishWork.
// If its checks throw, the job simply goes on.
void HomeEffects::Apply(UserProfile& user, const commands::ReqFinishBuilding& request) {
  Settle(user, request).FinishWork();
}

// Ends like an ordinary finish; the difference is the price that this Settle takes.
void HomeEffects::Apply(UserProfile& user, const commands::ReqPayToSkipBuilding& request) {
  Settle(user, request).FinishWork();
}

// ---- Their places and settings ----

void HomeEffects::Apply(UserProfile& user, const commands::ReqEditVillage& request) {
  // Filled one for one with request.moveBuildings, so index i means the same building in both. A
  // bad entry throws instead of being skipped, and does so before any tile has been given up. If
  // an id comes twice, the later place wins.
  std::vector<EntityPosition*> moved;
  for (const model::MoveBuildingTO& move : request.moveBuildings) {
    moved.push_back(&Demanded<EntityPosition>(user, static_cast<int32_t>(move.id)));
    Demand(std::isfinite(move.newX) && std::isfinite(move.newY), "has no place", move.id);
  }

  // A tile knows only one building, and a purchase may have come ahead of the move that made room
  // for it. So all are lifted, and all put down again.
  const auto forEachPosition = [&](void (EntityPosition::*act)()) {
    BaseOf(user).Entities().ForEachBuilding([&](const EntityBuilding& building) {
      (building.Position().*act)();
      return true;
    });
  };
  // Take two buildings that swap places. Moved one at a time, the first would claim tiles that the
  // second still holds, and the second would then give up tiles that the first has just taken.
  forEachPosition(&EntityPosition::GiveUpTiles);
  for (size_t i = 0; i < moved.size(); ++i) {
    moved[i]->SetTopLeftPosition({request.moveBuildings[i].newX, request.moveBuildings[i].newY, 0});
  }
  forEachPosition(&EntityPosition::TakeUpTiles);
}

void HomeEffects::Apply(UserProfile& user, const commands::ReqSwitchBuildingVariant& request) {
  Demanded(user, request.buildingId).ChooseVariant(request.variantId);
}

void HomeEffects::Apply(UserProfile& user, const commands::ReqAssignTroopToBuilding& request) {
  auto& outpost = Demanded<TroopAssignableBuilding>(user, request.buildingId);
  const config::TroopTemplate* troop = user.Context().Data().GetTroopById(request.troopId);
  // An empty id passes with a null troop, which clears the outpost below. An id that isn't empty
  // must be known.
  Demand(troop || request.troopId.empty(), "can't have an unknown troop", request.buildingId);
  if (troop) user.Troops().AssignTroopToBuilding(*troop, request.buildingId);
  outpost.SetAssignedTroop(troop);
}

void HomeEffects::Apply(UserProfile& user, const commands::ReqChargeBuilding& request) {
  auto& charges = Demanded<EntityBuildingCharges>(user, request.buildingId);
  const auto& levels = charges.Entity().TemplateAsBuilding()->charges;
  // Charges count from 1 and the list from 0, so charge 1 is index 0. Charge 0 gives -1, which
  // becomes a huge unsigned index and fails the check below. Widening first keeps the smallest
  // int32_t from overflowing.
  const auto index = static_cast<size_t>(int64_t{request.newCharge} - 1);
  Demand(index < levels.size() && levels[index], "has no such charge", request.buildingId);

  user.Quests().PreStateChange();
  user.resources.Spend(levels[index]->costs);
  // For a renewal the start may lie ahead of now, when the running charge ends; see
  // HomeRequests::Charge.
  charges.SetCharges(request.newCharge, UnixMsToDateTime(request.startTime), /*playSounds=*/true,
                     /*inBattle=*/false);
}

// ---- Harvests ----

void HomeEffects::Apply(UserProfile& user, const commands::ReqHarvestResource& request) {
  auto& producer = Demanded<ResourceHarvestEntity>(user, request.buildingId);
  const config::ResourceType type = producer.ResourceType();
  // A request without a harvest counts as 0, and the producer still gets the new harvest time.
  const int32_t amount = request.harvested ? request.harvested->amount : 0;
  producer.Harvest(UnixMsToDateTime(request.harvestTime), amount);

  // The statistic counts what Add returns, not the amount asked for.
  const int32_t stored = user.resources.Add(type, amount);
  const auto* resource = GetResourceTemplateByType(user.Context().Data(), type);
  if (resource && !resource->harvestedStatId_id.empty()) {
    user.Stats().AddStat(resource->harvestedStatId_id, stored);
  }
}

void HomeEffects::Apply(UserProfile& user, const commands::ReqHarvestStones& request) {
  user.resources.Add(config::ResourceType::Stones, request.harvested);
  // The next count of grown stones in HomeRequests::HarvestStones starts from this time.
  user.profileExtra.stonesHarvestTime = request.harvestToTime;
}

}  // namespace vorn
