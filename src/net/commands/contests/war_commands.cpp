/*
 * Carries out the player's part in an alliance war: attacks on a node, visits to a rival's base
 * and the list of past wars. An attack changes the war progress while its request is built, and
 * restores it from a copy if the operation fails. The overridden hooks read the player to attack
 * from the reply, set the world up for the node and enqueue the payment. Scouting turns its reply
 * into a world to visit, while the history goes straight into the alliance.
 */
#include "net/commands/contests/war_commands.h"

#include <optional>

#include "foundation/text/lang.h"
#include "foundation/text/letter_case.h"
#include "model/alliance/alliance.h"
#include "model/battle/battle_payments.h"
#include "model/contests/user_contests.h"
#include "model/contests/war_stages.h"
#include "net/client/refusal.h"
#include "net/commands/battle/payment_commands.h"
#include "net/online_state.h"
#include "sim/battle/setups/attacks/pvp_world_setup.h"
#include "sim/battle/setups/visits/visit_world_setup.h"

namespace vorn {

// ---- Attacking ----

const config::Resource* GetWarBattleCost(const OnlineState& online) {
  const Alliance* alliance = online.User().GetAlliance();
  // Null has several sources: no alliance, battle stones switched off, no level config for the
  // league, or a level without a battle cost.
  const bool isFree = !alliance || !AreBattleStonesOn(online.Data());
  const auto* league = isFree ? nullptr : alliance->info.GetLeagueLevelConfig(online.Data());
  return league ? league->battleCost.get() : nullptr;
}

VornServiceResult AttackWarNodeCommand::Execute() {
  WarContestStage& war = online_.User().Contests().War();
  const WarProgress::Player* progress = war.FindPlayerProgress();
  // A copy, taken before the builder calls OnPlayerStartAttackNode. A pointer would show the
  // progress after the attack had been counted, and leave TakeBackAttack nothing to go back to.
  const auto before = progress ? std::optional(*progress) : std::nullopt;
  const auto onResponse = [&online = online_, before](const VornServiceResp& resp) {
    // Only the status of the whole response counts here. The attack's own status, inside the body,
    // doesn't undo anything.
    if (resp.status == commands::RespStatus::OK || !before) return;
    online.User().Contests().War().TakeBackAttack(*before);
  };
  const auto build = [&](VornServiceReq& req) {
    war.OnPlayerStartAttackNode(nodeId_);
    auto& attack = req.attackContestNode.Ensure();
    attack.contestNodeId = nodeId_;
    attack.initialBattleSetup = CreateAttackSetupTO(online_.User());
  };
  return online_.Execute(ReqRepType::AttackContestNode, build, {.onResponse = onResponse});
}

const commands::PlayerToAttackTO* AttackWarNodeCommand::GetPlayerToAttack(
    const VornServiceResp& reply) {
  if (!reply.attackContestNode) return nullptr;
  // Kept for GetFailureText, which no longer has the reply. Without a body the former value stays.
  respStatus_ = reply.attackContestNode->status;
  return reply.attackContestNode->playerToAttack.get();
}

void AttackWarNodeCommand::PrepareWorldSetup(PVPWorldSetup& setup) {
  setup.SetUpForWar(nodeId_);
  if (!AreBattleStonesOn(online_.Data())) return;
  // The payment names the battle, so it can only be enqueued once there is a setup with its
  // battleId.
  PayForBattleCommand::EnqueueForWarNode(online_, setup.battleId, Cost());
}

std::string AttackWarNodeCommand::GetFailureText() const {
  const bool isLeftAlone = respStatus_ == decltype(respStatus_)::OK;  // such as one too large
  return Lang::Tran("attackcontestnode-fail-" + ToLower(Name(respStatus_)),
                    isLeftAlone ? "The attack couldn't begin" : "The war has ended");
}

// ---- Scouting ----

VornServiceResult ScoutWarRivalCommand::Execute() {
  return online_.Execute(ReqRepType::ScoutWarRival, [&](VornServiceReq& req) {
    auto& scout = req.scoutWarRival.Ensure();
    scout.clide = node_.clide;
    scout.contestNodeId = node_.nodeId;
  });
}

std::unique_ptr<VisitWorldSetup> ScoutWarRivalCommand::MakeWorldSetup(
    const VornServiceResult& result) {
  const VornServiceResp* reply = result.Response();
  const auto* rival = reply && reply->scoutWarRival ? reply->scoutWarRival->player.get() : nullptr;
  // Only mocked play without a connection visits the user's own base. Otherwise a reply without a
  // rival hands a null to Create.
  auto setup = result.Offline() && online_.Mocked()
                   ? VisitWorldSetup::CreateForOwnBase(online_.Host(), online_.User())
                   : VisitWorldSetup::Create(online_.Host(), rival, node_.snapshotTimestamp);
  if (!setup) return nullptr;
  setup->canHaveUpgradingState = false;
  setup->showVisitedPlayerProfileDialog = false;
  return setup;
}

// ---- Asking ----

VornServiceResult GetRecentAllianceWarsCommand::Request(OnlineState& online,
                                                        const Alliance& alliance) {
  return online.Execute(
      ReqRepType::GetRecentAllianceWars,
      [&](VornServiceReq& req) { req.getRecentAllianceWars.Ensure().allianceId = alliance.Id(); },
      {.onResponse = [handle = alliance.Handle()](const VornServiceResp& resp) {
        // The alliance may be gone when the answer comes, so it is reached through its handle and
        // not by reference. A refusal leaves the history as it was.
        const auto asked = handle.lock();
        if (asked && resp.getRecentAllianceWars && !WasRefused(resp)) {
          asked->warHistory.PopulateFromTo(*resp.getRecentAllianceWars);
        }
      }});
}

}  // namespace vorn
