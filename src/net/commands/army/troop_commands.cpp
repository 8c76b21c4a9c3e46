/*
 * Queues the growth of the player's troops and applies it locally inside the same filler, mostly
 * as pairs of values before and after. The stage commands look up the target of the running stage
 * before they queue, because finishing it changes the id by which the troop is found. Instant
 * upgrades and techniques hold on to the owned troop and read it on both sides of the change. The
 * refresh of squad slots goes the other way: it sends an empty request and changes the user when
 * the reply comes.
 */
#include "net/commands/army/troop_commands.h"

#include <algorithm>

#include "config/entities/troop_progress.h"
#include "config/game_data.h"
#include "model/army/squads/player_squads.h"
#include "model/army/troops/player_troops.h"
#include "model/army/troops/troop_upgrades.h"
#include "model/context/player_actions.h"
#include "net/client/refusal.h"
#include "net/online_state.h"

namespace vorn {
namespace {

// A slot counts as unlocked when its optional holds a value, whatever that value is: of four slots
// with two filled in, the result is 2.
int32_t CountUnlockedSlots(const UserProfile& user) {
  return static_cast<int32_t>(std::ranges::count_if(
      user.Troops().GetUpgradeSlots(), [](const auto& slot) { return slot.has_value(); }));
}

// The template that the troop's running stage leads to. Callers take null to mean that there is
// nothing to finish or skip.
const config::TroopTemplate* GetRunningStageTarget(OnlineState& online,
                                                   const std::string& troopId) {
  return GetTargetTemplate(online.Data(),
                           online.User().Troops().GetTroopLevelByTroopId(troopId).get());
}

}  // namespace

void StartUpgradeTroopStageCommand::CreateAndEnqueue(OnlineState& online,
                                                     const config::TroopTemplate& source,
                                                     int32_t slot) {
  if (!FindTroopStageTarget(online.User(), source, slot)) return;
  online.Enqueue(ReqRepType::UpgradeTroopStage, [&](VornServiceReq& req) {
    // Read once, so that the start time in the request and the one applied to the user can't
    // differ.
    const DateTime now = online.Context().Now();
    auto& body = req.upgradeTroopStage.Ensure();
    body.startTime = DateTimeToUnixMs(now);
    body.slotIndex = slot;
    body.troopId = source.id;
    StartUpgradeTroopStage(online.User(), source, slot, now);
  });
}

void FinishUpgradeTroopStageCommand::StartSequence(OnlineState& online, const std::string& troopId,
                                                   int64_t timestamp) {
  const config::TroopTemplate* target = GetRunningStageTarget(online, troopId);
  if (!target) return;
  online.Enqueue(ReqRepType::FinishTroopStage, [&](VornServiceReq& req) {
    auto& body = req.finishTroopStage.Ensure();
    // The caller's time and not the present one, so a stage can be reported with the moment at
    // which it ended.
    body.finishTimestamp = timestamp;
    body.troopIdBefore = troopId;
    body.troopIdAfter = target->id;
    body.rewards = target->upgradeRewards;
    // Comes after the body is filled; the target and its rewards were settled from the stage while
    // it was still running.
    PlayerActions().FinishUpgradeTroopStage(online.User(), body.troopIdBefore, timestamp);
  });
}

const config::TroopTemplate* PayToSkipUpgradeTroopStageCommand::StartSequence(
    OnlineState& online, const std::string& troopId) {
  const config::TroopTemplate* target = GetRunningStageTarget(online, troopId);
  if (!target) return nullptr;
  online.Enqueue(ReqRepType::PayToSkipTroopStage, [&](VornServiceReq& req) {
    const DateTime now = online.Context().Now();
    auto& body = req.payToSkipTroopStage.Ensure();
    body.skipAtTime = DateTimeToUnixMs(now);
    body.troopIdBefore = troopId;
    body.troopIdAfter = target->id;
    body.rewards = target->upgradeRewards;
    // Completes the stage and returns the price paid for the time left.
    body.cost = PayToSkipTroopStage(online.User(), body.troopIdBefore, now);
  });
  // Still the target found at the start. Looking it up again by troopId would fail to find it, as
  // that id names the level before.
  return target;
}

void UpgradeTroopInstantCommand::CreateAndEnqueue(OnlineState& online, const std::string& troopId,
                                                  const model::BattleResultTO* battle) {
  const OwnedTroop troop = online.User().Troops().GetTroopLevelByTroopId(troopId);
  if (!troop) return;
  online.Enqueue(ReqRepType::UpgradeTroop, [&](VornServiceReq& req) {
    auto& body = req.upgradeTroop.Ensure();
    body.troopIdBefore = troop->troopId;
    body.xpBefore = troop->xp;
    // Must stay between the two pairs of reads. The upgrade changes the held troop in place, so
    // the same fields give the old id and experience above and the new ones below.
    UpgradeTroopInstant(online.User(), troop->troopId, battle);
    body.troopIdAfter = troop->troopId;
    body.xpAfter = troop->xp;
  });
}

void UpgradeTechniqueCommand::CreateAndEnqueue(OnlineState& online, const std::string& troopId) {
  const OwnedTroop troop = online.User().Troops().GetTroopLevelByTroopId(troopId);
  if (!troop) return;
  online.Enqueue(ReqRepType::UpgradeTechnique, [&](VornServiceReq& req) {
    auto& body = req.upgradeTechnique.Ensure();
    body.troopId = troop->troopId;
    body.techniqueLevelBefore = troop->techniqueLevel;
    body.stepsBefore = troop->techniqueStep;
    // Works on the held troop itself, which is why its level and step are read once before and
    // once after.
    online.User().Troops().ApplyUpgradeTechnique(troop);
    body.techniqueLevelAfter = troop->techniqueLevel;
    body.stepsAfter = troop->techniqueStep;
  });
}

void UnlockWorkshopSlotCommand::CreateAndEnqueue(OnlineState& online, int32_t slot) {
  online.Enqueue(ReqRepType::UnlockWorkshopSlot, [&](VornServiceReq& req) {
    auto& body = req.unlockWorkshopSlot.Ensure();
    // Counted on both sides of the unlock: with 2 slots open and one more gained, the request
    // carries 2 and 3.
    body.slotsBefore = CountUnlockedSlots(online.User());
    PlayerActions().UnlockWorkshopSlot(online.User(), slot);
    body.slotsAfter = CountUnlockedSlots(online.User());
  });
}

void RefreshSquadSlotUnlocksCommand::Enqueue(OnlineState& online) {
  // Runs once the reply is there, so it captures nothing but the OnlineState, which has to live
  // until then. A refused reply, or one without this part, leaves the user's slots as they are.
  const auto onResponse = [&online](const VornServiceResp& resp) {
    if (!resp.refreshSquadSlotUnlocks || WasRefused(resp)) return;
    PlayerActions().RefreshSquadSlotUnlocks(online.User(),
                                            resp.refreshSquadSlotUnlocks->unlockedSquadSlots);
  };
  // Stands in for the server in mocked play and grants as many squads as the user has earned.
  const auto mockedReply = [&online] {
    VornServiceResp resp;
    auto& slots = resp.refreshSquadSlotUnlocks.Ensure();
    slots.unlockedSquadSlots = online.User().Squads().GetEarnedSquadCount();
    return resp;
  };
  online.Enqueue(ReqRepType::RefreshSquadSlotUnlocks,
                 [](VornServiceReq& req) { req.refreshSquadSlotUnlocks.Ensure(); },
                 {.onResponse = onResponse, .mockedReply = mockedReply});
}

}  // namespace vorn
