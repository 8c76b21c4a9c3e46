/*
 * Queues records that let the server follow battles and their aftermath. The first three commands
 * copy what the caller hands over and leave the user alone. The two that reconcile also change the
 * user's profile from within the filler, so that request and local state move together.
 */
#include "net/commands/battle/audit_commands.h"

#include "model/context/player_actions.h"
#include "model/rewards/user_records.h"
#include "net/online_state.h"
#include "records/config/meta.h"
#include "sim/host/battle_host.h"

namespace vorn {

void UpdatePreviousBattleSetupCommand::CreateAndEnqueue(
    OnlineState& online, const std::vector<model::BattleSetupTO>& squadSelections) {
  online.Enqueue(ReqRepType::UpdatePreviousBattleSetup, [&](VornServiceReq& req) {
    req.updatePreviousBattleSetup.Ensure().squadSelections = squadSelections;
  });
}

void RecordOngoingBattleStart::CreateAndEnqueue(OnlineState& online, const std::string& battleId,
                                                config::BattleType battleType,
                                                const model::BattleReplayTO& squad) {
  online.Enqueue(ReqRepType::RecordOngoingBattleStart, [&](VornServiceReq& req) {
    // Replaces the whole part of the request at once, with a full copy of the squad.
    req.recordOngoingBattleStart.Ensure() = {
        .battleId = battleId, .battleReplay = squad, .battleType = battleType};
  });
}

void RecordOngoingBattleInput::CreateAndEnqueue(OnlineState& online,
                                                const OngoingBattleInput& tick) {
  online.Enqueue(ReqRepType::RecordOngoingBattleInput, [&](VornServiceReq& req) {
    auto& record = req.recordOngoingBattleInput.Ensure();
    record.battleId = tick.battleId;
    record.battleType = tick.battleType;
    record.inputs = tick.inputs;
    // Health of buildings and of outpost troops is optional in a tick. What is absent stays unset
    // in the request, while the inputs are sent with every tick.
    if (tick.buildingHealth) record.buildingHealthTOs = *tick.buildingHealth;
    if (tick.outpostPops) record.outpostTroopHealthTOs = *tick.outpostPops;
  });
}

void ReconcileAttacksCommand::CreateAndEnqueue(OnlineState& online) {
  online.Enqueue(ReqRepType::ReconcileAttacks, [&](VornServiceReq& req) {
    std::vector<std::string>& battleIds = req.reconcileAttacks.Ensure().battleIds;
    // Gathers the ids before ReconcileAttacks settles them; afterwards the unsettled ones could no
    // longer be told apart. Of three defences with one already reconciled, two ids are sent. With
    // none open the request still goes out, with an empty list.
    for (const model::BattleResultTO& defence : online.User().Records().recentDefences) {
      if (!defence.reconciled) battleIds.push_back(defence.battleId);
    }
    PlayerActions().ReconcileAttacks(online.User());
  });
}

void ReconcileEliteStageCommand::CreateAndEnqueue(OnlineState& online,
                                                  const config::ContestTemplate& contest,
                                                  const config::ContestStage& stage) {
  online.Enqueue(ReqRepType::ReconcileEliteStage, [&](VornServiceReq& req) {
    // Changes the user first; the ids sent below come from the contest and stage passed in.
    PlayerActions().ReconcileEliteStage(online.User(), contest, stage);
    req.reconcileEliteStage.Ensure() = {.contestId = contest.id, .stageId = stage.id};
  });
}

}  // namespace vorn
