// Troops, combiners and power cores. Their effects pass over a step that can't be taken, so each
// operation sees to it that its step was.
#include <algorithm>
#include <optional>

#include "config/game_data.h"
#include "gateway/game/operations/operations.h"
#include "gateway/game/served_player.h"
#include "model/army/combiners/combiner_rules.h"
#include "model/army/combiners/combiner_steps.h"
#include "model/army/combiners/player_combiners.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/power_cores/power_core_changes.h"
#include "model/army/squads/player_squads.h"
#include "model/army/troops/player_troops.h"
#include "model/army/troops/troop_upgrades.h"
#include "model/battle/battle_payments.h"
#include "model/context/home_world.h"
#include "model/context/player_actions.h"
#include "records/record.h"

namespace vorn {
namespace {

// ---- Troops ----

OwnedTroop KnownTroop(ServedPlayer& player, const std::string& id) {
  // Throws for a troop that he doesn't have. Some callers want only that check and ignore the
  // result; others keep the handle to read the troop again after a step.
  const OwnedTroop troop = player.User().Troops().GetTroopLevelByTroopId(id);
  Known(troop, "troop of his", id);
  return troop;
}

void KeepTroopStage(ServedPlayer& player, const commands::ReqUpgradeTroopStage& request) {
  const auto& troop = Known(player.Data().GetTroopById(request.troopId), "troop", request.troopId);
  // Asked beforehand, because StartUpgradeTroopStage gives no result here that would show whether
  // it started.
  Require(FindTroopStageTarget(player.User(), troop, request.slotIndex),
          "That slot can't upgrade that troop");
  // Counts from the time in the request, not from when the server handles it, so both sides expect
  // the same end.
  StartUpgradeTroopStage(player.User(), troop, request.slotIndex,
                         UnixMsToDateTime(request.startTime));
}

void KeepFinishedStage(ServedPlayer& player, const commands::ReqFinishTroopStage& request) {
  // Here the step itself tells whether it was taken. The lookup after it makes sure that it led to
  // the troop that the client names.
  Require(FinishTroopStage(player.User(), request.troopIdBefore), "It is not in the workshop");
  KnownTroop(player, request.troopIdAfter);
}

void KeepSkippedStage(ServedPlayer& player, const commands::ReqPayToSkipTroopStage& request) {
  // Both lookups serve only to throw. The first stops a request for a troop he doesn't have before
  // anything is paid; the second shows that the skip brought the troop that the client expects.
  KnownTroop(player, request.troopIdBefore);
  PayToSkipTroopStage(player.User(), request.troopIdBefore, UnixMsToDateTime(request.skipAtTime));
  KnownTroop(player, request.troopIdAfter);
}

void KeepTroopLevel(ServedPlayer& player, const commands::ReqUpgradeTroop& request) {
  // The handle is taken before the upgrade and read after it, so it has to follow the troop as it
  // changes. If the client names A4 before and A5 after, but the upgrade was passed over, it still
  // says A4 and the request fails.
  const OwnedTroop troop = KnownTroop(player, request.troopIdBefore);
  UpgradeTroopInstant(player.User(), request.troopIdBefore);
  Require(troop->troopId == request.troopIdAfter, "It can't reach that level");
}

// Works like KeepTroopLevel, but compares levels: a request that names level 3 fails if the troop
// still stands at 2 afterwards.
void KeepTechnique(ServedPlayer& player, const commands::ReqUpgradeTechnique& request) {
  const OwnedTroop troop = KnownTroop(player, request.troopId);
  player.User().Troops().ApplyUpgradeTechnique(troop);
  Require(troop->techniqueLevel == request.techniqueLevelAfter, "It can't reach that level");
}

void KeepSkippedRest(ServedPlayer& player, const commands::ReqPayToSkipTroopReturnTime& request) {
  // Must precede the payment, so that an unknown troop ends the request with nothing applied.
  KnownTroop(player, request.troopId);
  ApplySkipReturnTime(player.User(), request.troopId, request.cost.get());
}

// The request doesn't say which: they are unlocked in their order.
void KeepWorkshopSlot(ServedPlayer& player, const commands::ReqUnlockWorkshopSlot&) {
  // A locked slot is an empty entry. The first one gives the index: with two slots unlocked out of
  // four, that is 2. The check has to come before the subtraction, which would otherwise give an
  // index past the last slot.
  const auto& slots = player.User().Troops().GetUpgradeSlots();
  const auto locked = std::ranges::find_if(slots, [](const auto& slot) { return !slot; });
  Require(locked != slots.end(), "All slots are unlocked");
  PlayerActions().UnlockWorkshopSlot(player.User(), static_cast<int32_t>(locked - slots.begin()));
}

commands::RespRefreshSquadSlotUnlocks CountSquadSlots(ServedPlayer& player,
                                                      const commands::ReqRefreshSquadSlotUnlocks&) {
  UserProfile& user = player.User();
  // The count never falls below what he has unlocked already: 3 unlocked and 2 earned stay 3,
  // while 4 earned make it 4. It is stored before the reply is made, so both agree.
  const int32_t count =
      std::max(user.profileExtra.unlockedSquadSlots, user.Squads().GetEarnedSquadCount());
  PlayerActions().RefreshSquadSlotUnlocks(user, count);
  return {.unlockedSquadSlots = count, .totalBotPower = user.Troops().GetCombinedPower()};
}

// ---- Combiners ----

// Takes `step(user, combiner, time)` with the combiner that the request names, at its time.
template <class Request, class Step>
auto CombinerStep(int64_t Request::*time, Step step) {
  // Gives a handler for Operations to keep, so `time` and `step` are captured by value: they must
  // outlive this call. `time` says which field of the request holds the moment of the step.
  return [=](ServedPlayer& player, const Request& request) {
    const std::string& id = request.combinerId;
    Combiner& combiner = Known(player.User().Combiners().FindCombiner(id), "combiner", id);
    // The steps give no result, so the combiner's level record is compared as bytes. One that has
    // no record yet counts as an empty string, so gaining its first record is a change too.
    const auto record = [&] {
      return combiner.LevelTO() ? veskel::ToBytes(*combiner.LevelTO()) : std::string();
    };
    // Taken before UpdateState, so what that changes counts as well. Taken after it, a request
    // whose whole effect comes from UpdateState would be refused.
    const std::string before = record();
    combiner.UpdateState();
    step(player.User(), combiner, UnixMsToDateTime(request.*time));
    Require(record() != before, "The combiner can't take that step");
  };
}

// He may have a second lab, that he was given. Which it was shows in the price that he has paid.
void ActivateInLab(ServedPlayer& player, const commands::ReqActivateCombinerLab& request) {
  const auto activate = [&](UserProfile& user, const Combiner& combiner, DateTime now) {
    // The terms from FindActivation hold unless a building offers others at exactly the price in
    // the request. If the usual price is 10, a second lab asks 6 and he has paid 6, the second
    // lab's terms apply. If several match, the last one wins.
    const config::CombinerActivationTemplate* terms = FindActivation(user);
    for (const HomeBuilding& each : user.World()->Buildings()) {
      const auto* offered = each.building->combinerActivation.get();
      const std::optional<ActivationCost> cost = ActivationResources(user, offered, &combiner);
      if (cost && request.cost && veskel::Equal(cost->price, *request.cost)) terms = offered;
    }
    // Without terms nothing is activated, and it is left to the comparison in CombinerStep to
    // judge the request.
    if (terms) CombinerSteps::Activate(user, *terms, &combiner, now);
  };
  // Made and called on the spot, unlike the handlers below: a step isn't given the request, but
  // this one needs its cost. So `activate` captures the request by reference, which holds only
  // because the handler isn't kept.
  CombinerStep(&commands::ReqActivateCombinerLab::activationTime, activate)(player, request);
}

// Each request is paired with its own time field: startTime for what begins, finishTime for what
// ends, skipAtTime for the paid skip, which runs FinishUnlock.
void AddCombiners(Operations& operations) {
  using Req = VornServiceReq;
  using namespace commands;
  using namespace CombinerSteps;
  operations.Audit(ReqRepType::UnlockCombiner, &Req::unlockCombiner,
                   CombinerStep(&ReqUnlockCombiner::startTime, StartUnlock));
  operations.Audit(ReqRepType::PayToSkipUnlockCombiner, &Req::payToSkipUnlockCombiner,
                   CombinerStep(&ReqPayToSkipUnlockCombiner::skipAtTime, FinishUnlock));
  operations.Audit(ReqRepType::LevelUpCombiner, &Req::levelUpCombiner,
                   CombinerStep(&ReqLevelUpCombiner::startTime, StartLevelUp));
  operations.Audit(ReqRepType::FinishLevelUpCombiner, &Req::finishLevelUpCombiner,
                   CombinerStep(&ReqFinishLevelUpCombiner::finishTime, FinishLevelUp));
  operations.Audit(ReqRepType::RankUpCombiner, &Req::rankUpCombiner,
                   CombinerStep(&ReqRankUpCombiner::startTime, StartRankUp));
  operations.Audit(ReqRepType::FinishRankUpCombiner, &Req::finishRankUpCombiner,
                   CombinerStep(&ReqFinishRankUpCombiner::finishTime, FinishRankUp));
  operations.Audit(ReqRepType::ActivateCombinerLab, &Req::activateCombinerLab, ActivateInLab);
}

// ---- Power cores ----

std::shared_ptr<PowerCore> KnownCore(ServedPlayer& player, const std::string& id) {
  // Gives shared ownership, so the core stays alive for the caller's whole step, even if that step
  // takes it out of the player's collection.
  auto core = player.User().PowerCores().FindPowerCoreFromId(id);
  Known(core, "core of his", id);
  return core;
}

void KeepCoreInBuilding(ServedPlayer& player,
                        const commands::ReqAssignPowerCoreToBuilding& request) {
  AssignPowerCoreToBuilding(player.User(), *KnownCore(player, request.powerCoreId),
                            request.buildingIdAfter);
}

void KeepCoreOnTroop(ServedPlayer& player, const commands::ReqAssignPowerCoreToTroop& request) {
  // Has to be set before the assignment, which would otherwise reckon with the time of handling.
  // It stays set after this function.
  player.nowMs = request.equipTime;  // a core that expires does so from then on
  AssignPowerCoreToTroop(player.User(), *KnownCore(player, request.powerCoreId),
                         request.troopUpgradePathAfter);
}

void KeepFusion(ServedPlayer& player, const commands::ReqFuseCores& request) {
  // All victims are looked up first, and the target before the call begins, so one unknown id
  // throws while every core is still whole.
  for (const std::string& id : request.victimPowerCoreIds) KnownCore(player, id);
  // The costs, the experience and the new level are the request's own figures; none is worked out
  // here.
  FusePowerCores(player.User(), *KnownCore(player, request.targetPowerCoreId),
                 {.coresToFuse = request.victimPowerCoreIds,
                  .costs = request.costs,
                  .xpGained = request.xpGained,
                  .newLevel = request.levelAfter});
}

void DropExpiredCore(ServedPlayer& player, const commands::ReqRemoveExpiredPowerCore& request) {
  // A core that he doesn't have is refused by KnownCore before the removal begins.
  PlayerActions().RemoveExpiredPowerCore(player.User(), KnownCore(player, request.powerCoreId));
}

}  // namespace

// Nearly all are audits: the client names a step and the handler repeats it on the server's copy
// of the player, throwing where the outcome can't be right.
void AddArmyOperations(Operations& operations) {
  using Req = VornServiceReq;
  operations.Audit(ReqRepType::UpgradeTroopStage, &Req::upgradeTroopStage, KeepTroopStage);
  operations.Audit(ReqRepType::FinishTroopStage, &Req::finishTroopStage, KeepFinishedStage);
  operations.Audit(ReqRepType::PayToSkipTroopStage, &Req::payToSkipTroopStage, KeepSkippedStage);
  operations.Audit(ReqRepType::UpgradeTroop, &Req::upgradeTroop, KeepTroopLevel);
  operations.Audit(ReqRepType::UpgradeTechnique, &Req::upgradeTechnique, KeepTechnique);
  operations.Audit(ReqRepType::PayToSkipTroopReturnTime, &Req::payToSkipTroopReturnTime,
                   KeepSkippedRest);
  operations.Audit(ReqRepType::UnlockWorkshopSlot, &Req::unlockWorkshopSlot, KeepWorkshopSlot);
  // The only one here with a reply, since the client needs the count and the power that the server
  // worked out.
  operations.Answer(ReqRepType::RefreshSquadSlotUnlocks, &Req::refreshSquadSlotUnlocks,
                    &VornServiceResp::refreshSquadSlotUnlocks, CountSquadSlots);

  AddCombiners(operations);

  operations.Audit(ReqRepType::AssignPowerCoreToBuilding, &Req::assignPowerCoreToBuilding,
                   KeepCoreInBuilding);
  operations.Audit(ReqRepType::AssignPowerCoreToTroop, &Req::assignPowerCoreToTroop,
                   KeepCoreOnTroop);
  operations.Audit(ReqRepType::FuseCores, &Req::fuseCores, KeepFusion);
  operations.Audit(ReqRepType::RemoveExpiredPowerCore, &Req::removeExpiredPowerCore,
                   DropExpiredCore);
}

}  // namespace vorn
