/*
 * Settles a finished player battle while its save request is being filled, and shows on the
 * world's director how far the save has come. The outcome and rewards move from the settlement
 * into the request, and the queue is flushed at once.
 */
#include "net/commands/battle/save_battle_command.h"

#include <memory>
#include <utility>

#include "net/commands/battle/battle_analytics.h"
#include "net/online_state.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/setups/results/attack_settlement.h"
#include "sim/world/tile_world.h"

namespace vorn {

std::function<void(const VornServiceResp&)> BeginSaving(TileWorld& world) {
  struct Watched {
    BattleDirector* director = nullptr;  // null once the world has ended
    Subscription onEnding;
  };
  const auto watched = std::make_shared<Watched>();
  watched->director = world.BattleDirector();
  // The lambda refers into Watched rather than sharing it: Watched owns the subscription, so a
  // shared pointer here could keep both alive in a circle.
  watched->onEnding =
      world.ending.Subscribe([&director = watched->director] { director = nullptr; });
  watched->director->saveState = BattleSaveState::Saving;
  return [watched](const VornServiceResp&) {
    if (watched->director) watched->director->saveState = BattleSaveState::Saved;
  };
}

void SaveBattleCommand::CreateAndEnqueue(OnlineState& online, TileWorld& world,
                                         int32_t castleLevel) {
  online.Enqueue(ReqRepType::SaveBattle,
                 [&](VornServiceReq& req) {
                   const PvPEndAnalytics analytics(world, castleLevel);
                   SettledAttack attack = SettleAttack(world, online.User());
                   // Before the moves below, which take the result and the rewards out of
                   // `attack`.
                   analytics.Track(attack);
                   req.reqSaveBattle.Ensure() = {.battleResult = std::move(attack.result),
                                                 .rewards = std::move(attack.gains.rewards)};
                 },
                 {.onResponse = BeginSaving(world)});
  online.FlushASAP();
}

}  // namespace vorn
