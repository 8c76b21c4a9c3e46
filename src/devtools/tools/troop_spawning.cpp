/*
 * Turns an identity or the id of a line into an entity of level 1 in the world on show. Both
 * spawning functions end in LoadAndAdd, which checks that there is something to spawn, has the
 * model loaded and only then calls Add. As the load is asynchronous, the callback looks up the
 * world and the line afresh. Add picks the owner by faction and hands the new entity to the parts
 * of the world that have to know of it.
 */
#include "devtools/tools/troop_spawning.h"

#include <string>

#include "config/entities/levels.h"
#include "config/game_data.h"
#include "content/loading/resource_loader.h"
#include "engine/scene/scene.h"
#include "foundation/logging/logger.h"
#include "session/session.h"
#include "sim/battle/battle_director.h"
#include "sim/home/life/canvas_troop_controller.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/factories/entity_factory.h"
#include "sim/world/tile_world.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

EntityOwner& OwnerFor(const TileWorld& world, const config::TroopUpgradePath& line) {
  const config::TroopIdentityTemplate* identity = line.troopIdentity();
  const config::FactionConfig* defender = world.DefensiveOwner()->Faction();
  // Only a troop whose faction is known and differs from the defender's counts as an enemy. It
  // still goes to the defender if the world has no offensive owner, so there is an owner in either
  // case.
  const bool isEnemy = identity && defender && identity->faction_id != defender->id;
  return isEnemy && world.HasOffensiveOwner() ? *world.OffensiveOwner() : *world.DefensiveOwner();
}

void Add(TileWorld& world, const config::TroopUpgradePath& line, Vector2 place) {
  // Comes before the entity is added, so that the battle has been told to start when the troop
  // appears.
  if (BattleDirector* director = world.BattleDirector()) director->DebugStart();
  const config::TroopTemplate* troop = GetTroopLevel(Data(), &line, 1);
  TileEntity& entity = world.Factory().Add(*troop, OwnerFor(world, line),
                                           world.Factory().GenerateId(), ToVector3(place));
  if (auto* home = world.FindComponent<CanvasTroopController>()) home->AddTroopDebug(entity);
}

// Its model may have to come from a bundle first.
void LoadAndAdd(const config::TroopUpgradePath& line, Vector2 place) {
  if (!GetTroopLevel(Data(), &line, 1) || line.troopPrefab_id.empty()) {
    return Logger::Warn("There is nothing to spawn for", line.id);
  }
  // Captures the id and the place by value, since the line may be gone when the model arrives. If
  // the model, the line, the view or its world is missing by then, nothing is added and nothing is
  // logged.
  Service<ResourceLoader>().LoadAsync(line.troopPrefab_id, [id = line.id, place](Asset* model) {
    const WorldView* view = WorldView::Current();
    const config::TroopUpgradePath* found = Data().GetTroopUpgradePathById(id);
    if (model && found && view && view->World()) Add(*view->World(), *found, place);
  });
}

// Neither a minion nor what only carries others.
bool IsFighter(const config::TroopIdentityTemplate& identity) {
  constexpr std::string_view kMinion = "minion";
  // An identity without a class is no fighter either.
  return identity.troopClass() && identity.troopClass()->id != kMinion;
}

}  // namespace

const config::TroopUpgradePath* FirstLineOf(const config::TroopIdentityTemplate& identity) {
  for (const config::TroopUpgradePath& line : Data().troopUpgradePaths) {
    // The order of the config decides: the first line that names the identity wins.
    if (line.troopIdentity_id == identity.id) return &line;
  }
  return nullptr;
}

const config::TroopTemplate* FirstTroop() {
  for (const config::TroopIdentityTemplate& identity : Data().troopIdentities) {
    if (IsFighter(identity)) return GetTroopLevel(Data(), FirstLineOf(identity), 1);
  }
  return nullptr;
}

void SpawnTroop(WorldView& view, std::string_view lineId) {
  const config::TroopUpgradePath* line = Data().GetTroopUpgradePathById(lineId);
  if (!line) return Logger::Warn("The config has no troop", lineId);
  // The place is fixed at the moment of the request, so moving the camera during the load doesn't
  // shift the troop.
  LoadAndAdd(*line, ToVector2(view.GetGroundPointFromScreenCenter()));
}

void SpawnAllTroops(WorldView&) {
  QVRandom& chance = Scene::Current().chance;
  for (const config::TroopIdentityTemplate& identity : Data().troopIdentities) {
    const config::TroopUpgradePath* line = FirstLineOf(identity);
    if (!line || !IsFighter(identity)) continue;
    // Each troop gets its own place, with both coordinates drawn between 10 and 30. Each load is
    // separate, so the troops may appear one after another and in another order.
    LoadAndAdd(*line, {chance.Range(10.0f, 30.0f), chance.Range(10.0f, 30.0f)});
  }
}

}  // namespace vorn
