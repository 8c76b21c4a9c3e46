/*
 * Chooses which troops walk about a base and puts them there. SpawnStrollers mixes the candidates,
 * moves the guards to the front and takes from there until the limit of the presenter is reached.
 * The controller of a visited base uses the same path but doesn't keep the result.
 */
#include "sim/home/life/strollers.h"

#include <algorithm>

#include "config/entities/troops.h"
#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "model/army/troops/player_troops.h"
#include "model/profile/player_profile.h"
#include "sim/host/world_host.h"
#include "sim/host/world_presenter.h"
#include "sim/movement/home/canvas_troop_nav.h"
#include "sim/movement/home/free_position.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/factories/entity_factory.h"
#include "sim/world/world_player_info.h"

namespace vorn {
namespace {

constexpr int kStirs = 10;

// Each stir moves one troop to the end: index 1 of a, b, c gives a, c, b. A long list is thus only
// partly mixed.
void Stir(TroopList& troops, TileRandom& random) {
  for (int i = 0; i < kStirs; ++i) {
    const int32_t index = FloorToInt(random.GetFloat() * static_cast<float>(troops.size()));
    // Covers an empty list, and a random value that rounds up to the size.
    if (index >= std::ssize(troops)) continue;
    std::rotate(troops.begin() + index, troops.begin() + index + 1, troops.end());
  }
}

// A guard jumps to the front and those before it move back by one, so the loop can go on from the
// same place. From a, G, b, H with guards G and H comes H, G, a, b.
void PutGuardsFirst(TroopList& candidates, const PlayerTroops& troops) {
  for (auto troop = candidates.begin(); troop != candidates.end(); ++troop) {
    if (troops.IsAssignedToOutpost(*troop)) std::rotate(candidates.begin(), troop, troop + 1);
  }
}

}  // namespace

std::vector<CanvasTroopNav*> SpawnStrollers(TileWorld& world, const PlayerTroops& troops,
                                            TroopList candidates) {
  // Stirring has to come first, or it would scatter the guards again.
  Stir(candidates, world.UnSyncedRandom());
  PutGuardsFirst(candidates, troops);

  std::vector<CanvasTroopNav*> strollers;
  std::vector<const config::TroopIdentityTemplate*> identities;
  for (const config::TroopTemplate* troop : candidates) {
    // Counts the identities tried, not the strollers made, so a troop that turns out not to stroll
    // still uses up a place.
    if (std::ssize(identities) >= world.Host().Presenter().MaxCanvasTroops()) break;
    const config::TroopIdentityTemplate* identity = GetTroopIdentity(troop);
    // Troops without an identity are never taken for duplicates of each other.
    if (identity && Contains(identities, identity)) continue;
    identities.push_back(identity);
    if (CanvasTroopNav* stroller = SpawnStroller(world, *troop, FreePositionOnBase(world))) {
      strollers.push_back(stroller);
    }
  }
  return strollers;
}

CanvasTroopNav* SpawnStroller(TileWorld& world, const config::TroopTemplate& troop, Vector2 place) {
  world.Trace("Spawning troop", troop.id, "at", place);
  return world.Factory()
      .Add(troop, *world.DefensiveOwner(), 0, ToVector3(place))
      .FindComponent<CanvasTroopNav>();
}

void VisitModeTroopController::InitialEntitiesPopulated() {
  const PlayerProfile* visited = World().DefensiveOwner()->PlayerInfo().profile;
  if (!visited) return;
  SpawnStrollers(World(), visited->Troops(),
                 visited->Troops().GetTroopsUnlockedAcrossAllFactions());
}

}  // namespace vorn
