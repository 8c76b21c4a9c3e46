/*
 * Enqueues changes to the settings of home buildings: their places, variants, guards and charges.
 * Apart from moves, which are only reported, each command first checks that the building stands in
 * the home base, then fills the request and applies that same record through HomeEffects, so that
 * the local state and the request agree. Charging has to meet its costs first, and looks
 * everything up again afterwards.
 */
#include "net/commands/home/building_setting_commands.h"

#include "config/operations/entity_levels.h"
#include "model/requirements/requirements.h"
#include "net/online_state.h"
#include "sim/home/effects/home_effects.h"
#include "sim/home/effects/home_requests.h"
#include "sim/home/home_base.h"
#include "sim/host/battle_host.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/entity_building_charges.h"
#include "sim/world/buildings/troop_assignable_building.h"

namespace vorn {
namespace {

// Nothing if another charge is on offer by now, which the player wasn't asked about.
void EnqueueCharge(OnlineState& online, int32_t buildingId, const config::BuildingCharge* asked) {
  // Found again by its id, because paying may have taken a while and the building may have gone in
  // the meantime.
  const TileEntity* building = FindHomeBuilding(online.User(), buildingId);
  const auto* charges = building ? building->FindComponent<EntityBuildingCharges>() : nullptr;
  // The charges are compared by address. If the player was asked about the second charge and the
  // third is next by now, the pointers differ and nothing is bought.
  if (!charges || charges->GetNextChargable() != asked) return;
  const auto charge = HomeRequests::Charge(*charges);
  online.Enqueue(ReqRepType::ChargeBuilding, [&](VornServiceReq& req) {
    req.chargeBuilding = *charge;
    HomeEffects::Apply(online.User(), *charge);
    // This has to follow Apply, so that whatever is worked out anew takes the charge into account.
    online.Host().Battle().InvalidateContext();
  });
}

}  // namespace

void EditVillageCommand::CreateAndEnqueue(OnlineState& online,
                                          std::span<const model::MoveBuildingTO> moves) {
  online.Enqueue(ReqRepType::EditVillage, [&](VornServiceReq& req) {
    // The moves are copied into the request, so the caller's span needn't last beyond the builder.
    // There is no HomeEffects call, as the base shows the new places already.
    req.editVillage.Ensure().moveBuildings.assign(moves.begin(), moves.end());
  });
}

void SwitchBuildingVariantCommand::Enqueue(OnlineState& online, const EntityBuilding& building,
                                           const std::string& variant) {
  if (!StandsInHomeBase(online.User(), building.Entity())) return;
  const int32_t id = building.Entity().Id();
  online.Enqueue(ReqRepType::SwitchBuildingVariant, [&](VornServiceReq& req) {
    // The record is stored in the request first and applied from there, so what is sent is also
    // what happens locally.
    req.switchBuildingVariant = commands::ReqSwitchBuildingVariant{id, variant};
    HomeEffects::Apply(online.User(), *req.switchBuildingVariant);
  });
}

void AssignTroopToBuildingCommand::Enqueue(OnlineState& online,
                                           const TroopAssignableBuilding& outpost,
                                           const config::TroopTemplate* troop) {
  if (!StandsInHomeBase(online.User(), outpost.Entity())) return;
  const int32_t id = outpost.Entity().Id();
  online.Enqueue(ReqRepType::AssignTroopToBuilding, [&](VornServiceReq& req) {
    req.assignTroopToBuilding = commands::ReqAssignTroopToBuilding{id, std::string(GetId(troop))};
    HomeEffects::Apply(online.User(), *req.assignTroopToBuilding);
  });
}

void ChargeBuildingCommand::TryAndEnqueue(OnlineState& online,
                                          const EntityBuildingCharges& charges) {
  const config::BuildingCharge* next = charges.GetNextChargable();
  if (!next || !StandsInHomeBase(online.User(), charges.Entity())) return;
  // It holds the id and not the building, which might not outlast the dialogs. `next` is kept only
  // to be compared with the charge on offer later.
  const auto done = [&online, next, id = charges.Entity().Id()](RequirementActionResult result) {
    if (result.success) return EnqueueCharge(online, id, next);
    Logger::InfoCh(LogChannels::UI, "Failed requirements for ChargeBuildingCommand");
  };
  Requirements::Act(next->costs, {online.User()}, done);
}

}  // namespace vorn
