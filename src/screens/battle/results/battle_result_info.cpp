#include "screens/battle/results/battle_result_info.h"

#include "model/events/points_event_config.h"
#include "session/session.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/setups/replays/replay_world_setup.h"
#include "sim/world/tile_world.h"

namespace vorn {

const BattleDirector& BattleOf(const BattleDirector& director) {
  const auto* replay = dynamic_cast<const ReplayWorldSetup*>(&director.World().Setup());
  return replay && replay->justFought ? *replay->justFought->BattleDirector() : director;
}

bool HasUserJustFought(const BattleDirector& director) {
  const auto* replay = dynamic_cast<const ReplayWorldSetup*>(&director.World().Setup());
  return director.UserOnAttack() && (!replay || replay->justFought);
}

int32_t GetEventPointsWon(const BattleDirector& director) {
  const BattleDirector& battle = BattleOf(director);
  const PointsEventConfig& events = Online().Context().PointsEvents();
  return events.GetRunningPointsEventAt(battle.ServerTimeFinished())
             ? battle.GetEventPointsOrPotentialEventPoints(/*running=*/false)
             : 0;
}

void BattleResultInfo::OnCreated() {
  const TileWorld* world = PrimaryWorld();
  if (world && world->BattleDirector()) Setup(*world->BattleDirector());
}

}  // namespace vorn
