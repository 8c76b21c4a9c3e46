#include "screens/battle/results/battle_result_info.h"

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

void BattleResultInfo::OnCreated() {
  const TileWorld* world = PrimaryWorld();
  if (world && world->BattleDirector()) Setup(*world->BattleDirector());
}

}  // namespace vorn
