/*
 * Reads the present state of a home base and writes it down as the requests that HomeEffects
 * applies. Ids, targets, prices and times are settled here, mostly by the clock of the world, so
 * that whoever applies a request later needs no clock of his own. Buy draws an id from the world;
 * the others read without changing it. Charge and HarvestStones can come back empty.
 */
#include "sim/home/effects/home_requests.h"

#include <algorithm>

#include "config/game_data.h"
#include "config/operations/entity_levels.h"
#include "model/context/model_context.h"
#include "model/profile/regeneration.h"
#include "model/profile/user_profile.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/entity_building_charges.h"
#include "sim/world/buildings/stores/resource_harvest_entity.h"
#include "sim/world/factories/entity_factory.h"

namespace vorn {
namespace {

// What the two ways to end a job have in common.
template <class Request>
Request DescribeEndOfWork(const EntityBuilding& building) {
  Request request;
  request.buildingId = building.Entity().Id();
  // A removal has no target, so its id stays empty and it lists no rewards. DemandedAtWork
  // compares this id with the job that is then running.
  if (const config::BuildingTemplate* target = building.UpgradeTarget()) {
    request.upgradeTargetTemplateId = target->id;
    request.rewards = target->upgradeRewards;
  }
  return request;
}

}  // namespace

commands::ReqBuyBuilding HomeRequests::Buy(TileWorld& world,
                                           const config::BuildingTemplate& building,
                                           TilePosition place) {
  // The id is used up even if the request is never applied.
  return {.buildingId = world.Factory().GenerateId(),
          .x = static_cast<float>(place.x),
          .y = static_cast<float>(place.y),
          .targetTemplateId = building.id,
          .startTime = DateTimeToUnixMs(world.Now()),
          .costs = building.costs};
}

// The costs follow the same choice as in HomeEffects: those of the target, or of the obstacle
// itself for a removal.
commands::ReqUpgradeBuilding HomeRequests::Upgrade(const EntityBuilding& building,
                                                   const config::BuildingTemplate* target) {
  return {.buildingId = building.Entity().Id(),
          .upgradeTargetTemplateId = std::string(GetId(target)),
          .startTime = DateTimeToUnixMs(building.World().Now()),
          .costs = (target ? *target : building.Template()).costs};
}

commands::ReqFinishBuilding HomeRequests::Finish(const EntityBuilding& building) {
  return DescribeEndOfWork<commands::ReqFinishBuilding>(building);
}

commands::ReqPayToSkipBuilding HomeRequests::PayToSkip(const EntityBuilding& building) {
  auto request = DescribeEndOfWork<commands::ReqPayToSkipBuilding>(building);
  // Settle takes this amount as it stands and doesn't work out the price again.
  request.spent = config::Resource{config::ResourceType::Premium, building.GetSkipWorkCost()};
  request.timeRemaining = building.GetTimeRemainingToFinish().count();
  return request;
}

std::optional<commands::ReqChargeBuilding> HomeRequests::Charge(
    const EntityBuildingCharges& charges) {
  const config::BuildingCharge* next = charges.GetNextChargable();
  if (!next) return std::nullopt;
  // A renewal follows the running charge, unless that has run out unnoticed.
  const bool isRenewal = next == charges.GetCurrentCharge();
  const DateTime now = charges.World().Now();
  // With a charge that ends at 12:00, a renewal at 11:50 starts at 12:00 and one at 12:10 starts
  // at 12:10. A step up to another charge starts now.
  const DateTime start = isRenewal ? std::max(now, charges.ChargeExpireTime()) : now;
  // Charges count from 1, so the size of the list is the number of the last one. With three
  // levels, a building at charge 1 asks for 2, and a renewal asks for 3 again.
  const auto topLevel = static_cast<int32_t>(charges.Entity().TemplateAsBuilding()->charges.size());
  return commands::ReqChargeBuilding{.buildingId = charges.Entity().Id(),
                                     .newCharge = isRenewal ? topLevel : charges.Charges() + 1,
                                     .startTime = DateTimeToUnixMs(start)};
}

commands::ReqHarvestResource HomeRequests::Harvest(const ResourceHarvestEntity& producer) {
  const DateTime now = producer.World().Now();
  const int32_t produced = producer.GetResourceAmountForTime(now, /*showLogging=*/true);
  // Overfull stores can make the room negative; that counts as 0, or the harvest would take
  // resources away. With 100 produced and room for 60, 60 are taken, and the harvest time is set
  // back by the time that the other 40 need.
  const int32_t taken = std::min(produced, std::max(producer.RoomInStores(), 0));
  // What finds no room stays, as if it had been produced since.
  return {.buildingId = producer.Entity().Id(),
          .harvested = config::Resource{producer.ResourceType(), taken},
          .harvestTime = DateTimeToUnixMs(now - producer.GetTimeFor(produced - taken))};
}

std::optional<commands::ReqHarvestStones> HomeRequests::HarvestStones(const UserProfile& user) {
  constexpr auto kStones = config::ResourceType::Stones;
  // Widened before the subtraction, so it can't overflow. It is negative when the player holds
  // more than the cap.
  const int64_t room =
      int64_t{user.resources.GetCap(kStones, /*hardCap=*/true)} - user.resources.Get(kStones);
  return GetRegenerated<commands::ReqHarvestStones>(
      room, std::chrono::seconds(user.Context().Data().Globals().stoneRechargeTimeSeconds),
      UnixMsToDateTime(user.profileExtra.stonesHarvestTime), user.Context().Now());
}

}  // namespace vorn
