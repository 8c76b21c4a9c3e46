/*
 * Reports changes to power cores to the server while making the same change on the local user. In
 * each command the filler first notes how the core stands, then calls the model function as its
 * last step. That order matters, since the model call can alter the very values that the request
 * has to give as the state before.
 */
#include "net/commands/army/power_core_commands.h"

#include "model/army/power_cores/power_core.h"
#include "model/army/power_cores/power_core_changes.h"
#include "model/context/player_actions.h"
#include "net/online_state.h"

namespace vorn {

void AssignPowerCoreToBuildingCommand::Enqueue(OnlineState& online, const PowerCore& core,
                                               int32_t buildingId) {
  online.Enqueue(ReqRepType::AssignPowerCoreToBuilding, [&](VornServiceReq& req) {
    auto& body = req.assignPowerCoreToBuilding.Ensure();
    body.powerCoreId = core.Id();
    // Read before the assignment below, which would otherwise make before and after the same
    // building.
    body.buildingIdBefore = core.AssignedBuildingId();
    body.buildingIdAfter = buildingId;
    // One call moves the core and yields what that cost, so the costs can't be filled in without
    // making the change.
    body.costs = AssignPowerCoreToBuilding(online.User(), core, buildingId);
  });
}

void AssignPowerCoreToTroopCommand::Enqueue(OnlineState& online, const PowerCore& core,
                                            const std::string& troopUpgradePathId) {
  online.Enqueue(ReqRepType::AssignPowerCoreToTroop, [&](VornServiceReq& req) {
    auto& body = req.assignPowerCoreToTroop.Ensure();
    body.powerCoreId = core.Id();
    body.troopUpgradePathBefore = core.AssignedTroopUpgradePathId();
    body.troopUpgradePathAfter = troopUpgradePathId;
    body.equipTime = online.NowMs();
    body.costs = AssignPowerCoreToTroop(online.User(), core, troopUpgradePathId);
  });
}

void FusePowerCoresCommand::Enqueue(OnlineState& online, const PowerCore& target,
                                    const PowerCoreFusion& fusion) {
  online.Enqueue(ReqRepType::FuseCores, [&](VornServiceReq& req) {
    auto& body = req.fuseCores.Ensure();
    body.targetPowerCoreId = target.Id();
    body.victimPowerCoreIds = fusion.coresToFuse;
    body.costs = fusion.costs;
    body.xpGained = fusion.xpGained;
    // The old level comes from the target itself and must be read before FusePowerCores; the new
    // one was worked out beforehand in the fusion.
    body.levelBefore = target.LevelTO().powerCoreLevel;
    body.levelAfter = fusion.newLevel;
    FusePowerCores(online.User(), target, fusion);
  });
}

void RemoveExpiredPowerCoreCommand::Enqueue(OnlineState& online,
                                            const std::shared_ptr<PowerCore>& core) {
  online.Enqueue(ReqRepType::RemoveExpiredPowerCore, [&](VornServiceReq& req) {
    auto& body = req.removeExpiredPowerCore.Ensure();
    body.powerCoreId = core->Id();
    // Noted while the core is still the user's; the removal follows last.
    body.troopUpgradePath = core->AssignedTroopUpgradePathId();
    body.removeTime = online.NowMs();
    PlayerActions().RemoveExpiredPowerCore(online.User(), core);
  });
}

}  // namespace vorn
