/*
 * Lands the attacker's whole squad on a single tile and moves the battle on by a number of ticks.
 */
#include "gateway/game/battles/squad_tactics.h"

#include <vector>

#include "foundation/time/world_time.h"
#include "model/army/squads/troop_shuttle.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/inputs/input_provider.h"
#include "sim/battle/inputs/world_inputs.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/world/tile_world.h"

namespace vorn {

void DeploySquad(TileWorld& battle, float along) {
  // Tiles up to this far outside the field are tried too; CanDeployAt decides on each.
  constexpr int32_t kMargin = 4;  // [tiles]
  std::vector<Vector2> places;
  for (int32_t x = -kMargin; x < battle.Setup().width + kMargin; ++x) {
    for (int32_t y = -kMargin; y < battle.Setup().height + kMargin; ++y) {
      if (!battle.Inputs().CanDeployAt(x, y)) continue;
      places.push_back({static_cast<float>(x), static_cast<float>(y)});
    }
  }
  // Places are listed by x and then y. With 201 of them, an `along` of 0.5 gives 0.5 * 200 = 100,
  // the hundred and first; 1 gives the last.
  const Vector2 place =
      places.at(static_cast<size_t>(along * static_cast<float>(places.size() - 1)));
  for (const ShuttleTroop& each : battle.AttackerState()->Shuttle()->Troops()) {
    battle.InputProvider()->AddTroopDeploy(place.x, place.y, *each.troop, each.to.techniqueLevel);
  }
}

bool TickBattle(TileWorld& battle, int ticks) {
  const auto hasEnded = [&] {
    return battle.BattleDirector()->Stage() == BattleDirectorStage::Finished;
  };
  for (int i = 0; i < ticks && !hasEnded(); ++i) battle.Tick(Constants::WORLD_DELTA_TIME);
  return hasEnded();
}

}  // namespace vorn
