/*
 * Puts the spawns of one cast into the world through a short-lived Spawner, which holds the
 * ability, the cast and its caster. Each kind follows the same path: settle the template, find a
 * position, add the entity, prepare it, and only then raise the caster's onSpawnedEntity, so that
 * listeners meet it ready. Troops and combiners are given the cast's target and the ability's
 * effects, buildings only the effects, and projectiles are launched by PrepProjectile instead.
 * Scattered positions draw from the world's synchronised random source, so the order of spawns
 * decides where they appear.
 */
#include "sim/combat/abilities/ability_spawns.h"

#include <algorithm>

#include "config/entities/combiners.h"
#include "config/entities/factions.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "model/army/troops/player_troops.h"
#include "model/profile/player_profile.h"
#include "sim/battle/triggers/world_triggers.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/combat/abilities/ability_caster.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/combat/effects/effects_factory.h"
#include "sim/combat/entity_minion.h"
#include "sim/combat/entity_projectile.h"
#include "sim/combat/entity_technique.h"
#include "sim/movement/units/entity_entrance.h"
#include "sim/world/buildings/troop_assignable_building.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/factories/entity_factory.h"
#include "sim/world/world_player_info.h"

namespace vorn {
namespace {

using config::AbilityTag;
using config::AbilityTemplate;
using config::TroopTemplate;

// The spawns of one cast.
class Spawner {
 public:
  Spawner(const AbilityTemplate& ability, CastData& cast)
      : ability_(ability), cast_(cast), caster_(*cast.producer), world_(caster_.World()) {}

  void SpawnBuilding();
  void SpawnTroops();
  void SpawnCombiner();
  void SpawnProjectiles();
  void DistractTarget();

 private:
  Vector3 NextPosition() const { return GenerateSpawnPosition(cast_, ability_); }
  // Puts the entity on the ground at height 0 and under the caster's assumed owner, who may differ
  // from the Owner() used below for factions and technique levels.
  TileEntity& Add(const config::EntityTemplate& entity, Vector3 position) const {
    return world_.Factory().Add(entity, caster_.AssumedOwner(), 0, {position.x, position.y, 0});
  }

  void SpawnTroop(const TroopTemplate& troop, bool fromOutpost);
  const config::FactionConfig* TroopFaction() const;
  void Eject(TileEntity& troop) const;
  void PassOnTarget(TileEntity& spawn);
  void Equip(TileEntity& spawn) const;
  void SetTechniqueLevel(TileEntity& spawn) const;

  const AbilityTemplate& ability_;
  CastData& cast_;
  TileEntity& caster_;
  TileWorld& world_;
};

void Spawner::SpawnBuilding() {
  const config::BuildingTemplate* building = ability_.spawnBuilding();
  if (!building) return;
  // A modifier can only replace a building that the ability names; it can't add one to an ability
  // without.
  if (cast_.modifier && cast_.modifier->overrideSpawnBuilding()) {
    building = cast_.modifier->overrideSpawnBuilding();
  }
  TileEntity& spawn = Add(*building, NextPosition());
  Equip(spawn);
  caster_.onSpawnedEntity.Raise(spawn);
}

void Spawner::SpawnTroops() {
  std::span<const TroopTemplate* const> troops = ability_.spawnTroops();
  // A modifier's list replaces the ability's as a whole, and an empty one leaves it in force.
  if (cast_.modifier && !cast_.modifier->overrideSpawnTroops().empty()) {
    troops = cast_.modifier->overrideSpawnTroops();
    world_.Trace(caster_, "Replaced spawn troops due to modifier");
  }
  auto* outpost =
      ability_.spawnSpecial ? caster_.FindComponent<TroopAssignableBuilding>() : nullptr;
  const TroopTemplate* guard = outpost ? outpost->GetAssignedTroop() : nullptr;
  // Raised before anything is spawned, so that a view has a head start on the guard's model.
  if (guard) world_.AbilitiesCaster().outpostTroopComing.Raise(*guard);

  for (const TroopTemplate* troop : troops) {
    // When a guard is assigned, the ability's own troops count as coming from the outpost too, and
    // each triggers the defensive event.
    if (troop) SpawnTroop(*troop, guard != nullptr);
  }
  // The guard comes on top of the listed troops, after them, and is flagged as spawned only once
  // it is in the world.
  if (!guard) return;
  SpawnTroop(*guard, true);
  outpost->FlagTroopSpawned();
}

void Spawner::SpawnTroop(const TroopTemplate& troop, bool fromOutpost) {
  world_.Trace(caster_, "Spawn troop", troop.id, "towards", cast_.target, "@",
               cast_.targetPosition);
  const Vector3 position = NextPosition();
  // The template is swapped for the one that suits the faction before the entity is made; the
  // position was drawn beforehand, in a statement of its own.
  TileEntity& spawn = Add(*TroopForFaction(world_.Data(), &troop, TroopFaction()), position);
  PassOnTarget(spawn);
  Equip(spawn);
  spawn.tickRate = caster_.tickRate;
  if (fromOutpost) world_.Triggers().TriggerDefensiveSpawnedEvent(&spawn);
  // Eject reads the cast's target without a check, so this condition has to stay.
  if (cast_.target && HasTag(&spawn.Template(), "ejected")) Eject(spawn);
  caster_.onSpawnedEntity.Raise(spawn);
}

// An attacker may have brought a squad of the other faction.
const config::FactionConfig* Spawner::TroopFaction() const {
  // The squad's faction applies only if the caster's owner is the offensive one and the squad has
  // a faction; in other cases it is the owner's.
  const EntityOwner& owner = caster_.Owner();
  const WorldAttackerState* attacker =
      &owner == world_.OffensiveOwner() ? world_.AttackerState() : nullptr;
  const TroopShuttle* squad = attacker ? attacker->Shuttle() : nullptr;
  const config::FactionConfig* faction = squad ? squad->FactionConfig() : nullptr;
  return faction ? faction : owner.Faction();
}

// It lands on the way to the target.
void Spawner::Eject(TileEntity& troop) const {
  const GameFeatures& tunables = world_.Tunables();
  // Kept before the troop is moved, since EntityMinion needs the point where it first appeared.
  const Vector3 spawnPoint = troop.CenterPosition();
  const Vector3 toTarget = cast_.target->CenterPosition() - caster_.CenterPosition();
  // With a limit of 3, a target 5 tiles away has the troop land 3 tiles from the caster; one 2
  // tiles away has it land at the target's centre.
  const float distance = std::min(tunables.Minion_Distance, Magnitude(toTarget));
  troop.Position().SetCenterPosition(caster_.CenterPosition() + Normalized(toTarget) * distance);
  troop.Add<EntityMinion>(spawnPoint, tunables.Minion_Speed, tunables.Minion_Time);
}

void Spawner::SpawnCombiner() {
  const config::CombinerLevelTemplate* level = ability_.spawnCombiner();
  if (!level) return;
  const config::FactionConfig* faction = level->combiner() ? level->combiner()->faction() : nullptr;
  const config::FactionConfig* side = caster_.AssumedOwner().Faction();
  // A combiner of the other faction is exchanged for its rival's level. The result may be null,
  // and then nothing is spawned.
  if (faction && side && faction != side) level = GetRivalLevelTemplate(world_.Data(), level);
  // Stands before the check for null, so that a scattered position takes its draws from the
  // synchronised source even when no combiner follows.
  const Vector3 position = NextPosition();
  if (!level) return;

  TileEntity& spawn = Add(*level, position);
  if (auto* entrance = spawn.FindComponent<EntityEntranceCombiner>()) entrance->StartEntrance();
  PassOnTarget(spawn);
  Equip(spawn);
  caster_.onSpawnedEntity.Raise(spawn);
}

// Without a target this does nothing, and the modifier's effects are left out as well.
void Spawner::PassOnTarget(TileEntity& spawn) {
  if (!cast_.target) return;
  if (!spawn.Navigation()) {
    // Only the handing over of the target fails here; the modifier's effects below are still
    // added.
    Logger::WarnCh(LogChannels::TileWorld, "Entity", spawn,
                   "wants to set a target but is missing info caster", caster_, "ability",
                   ability_.id, "navigation NULL");
  } else if (TargetFilter(caster_, ability_.targets).AcceptsSide(*cast_.target)) {
    // Reached only if the ability may aim at the target's side, so a spawn isn't sent after
    // someone whom its ability excludes.
    spawn.Navigation()->SetTargetEntity(cast_.target);
  }
  // Runs once for each spawn: a cast that brings three troops adds these effects three times.
  if (!cast_.modifier) return;
  // Despite their name these go to the cast's target, which recorded battles rely on.
  for (const config::EffectTemplate* effect : cast_.modifier->troopSpawnPassiveEffects()) {
    world_.EffectsCaster().Add(cast_, effect);
  }
}

void Spawner::Equip(TileEntity& spawn) const {
  for (const config::EffectTemplate* effect : ability_.spawnedTroopEffects()) {
    if (!effect) continue;
    // The producer is whose values a percentage is taken from: the caster if the effect asks for
    // it, otherwise the spawn itself.
    TileEntity& producer = effect->takePercentageFromProducer ? caster_ : spawn;
    world_.EffectsCaster().SelfCast(producer, spawn, effect);
  }
  // The level is looked up by troop id, so a spawn that is no troop keeps the technique as it is.
  if (spawn.Technique() && spawn.TemplateAsTroop()) SetTechniqueLevel(spawn);
}

// Takes the level from the profile of the caster's owner. Without a profile or an entry for the
// troop it warns and leaves the level alone.
void Spawner::SetTechniqueLevel(TileEntity& spawn) const {
  const PlayerProfile* profile = caster_.Owner().PlayerInfo().profile;
  if (!profile) {
    return Logger::WarnCh(LogChannels::TileWorld, "Entity", spawn,
                          "has a technique, but we have no technique level for it");
  }
  const OwnedTroop owned =
      profile->Troops().GetTroopLevelByTroopId(spawn.TemplateAsTroop()->id, true, true);
  if (!owned) {
    return Logger::WarnCh(
        LogChannels::TileWorld, "Entity", spawn,
        "has a technique, owner profile has no troop level entry for it, so no level set");
  }
  spawn.Technique()->SetTechniqueLevel(owned->techniqueLevel);
}

void Spawner::SpawnProjectiles() {
  for (const config::ProjectileTemplate* projectile : ability_.spawnProjectiles()) {
    if (!projectile) continue;
    world_.Trace(caster_, "Produce projectile", projectile->id, "towards", cast_.target, "@",
                 cast_.targetPosition);
    Vector3 position = NextPosition();
    TileEntity& spawn = Add(*projectile, position);
    // The entity was added on the ground; only the start of its flight is raised. A projectile
    // height of 1 and a caster flying at 2 give 3.
    position.z = ability_.projectileHeight + caster_.Position().FlightHeight();
    PrepProjectile(ability_, spawn, cast_, position);
    spawn.tickRate = caster_.tickRate;
    caster_.onSpawnedEntity.Raise(spawn);
  }
}

// Turns the target against the caster. One that can't navigate, is tagged against it or is in the
// middle of a technique keeps its own target.
void Spawner::DistractTarget() {
  const TileEntity* target = cast_.target;
  if (!Contains(ability_.tags, AbilityTag::DistractsTarget) || !target || !target->Navigation() ||
      HasTag(&target->Template(), "notDistractable") ||
      (target->Technique() && target->Technique()->TechniqueIsInProgress())) {
    return;
  }
  target->Navigation()->SetTargetEntity(&caster_);
}

}  // namespace

// The order is fixed: scattered spawns share one random source, so swapping two steps would change
// the positions of both.
void SpawnEntities(const AbilityTemplate& ability, CastData& castData) {
  Spawner spawner(ability, castData);
  spawner.SpawnBuilding();
  spawner.SpawnTroops();
  spawner.SpawnCombiner();
  spawner.SpawnProjectiles();
  spawner.DistractTarget();
}

// Starts from the cast's position or the producer's centre. The direction comes from the
// producer's own current target, not from the cast's, and without one the position is scattered.
Vector3 GenerateSpawnPosition(const CastData& castData, const AbilityTemplate& ability,
                              bool deterministic) {
  const TileEntity& producer = *castData.producer;
  Vector3 position = Contains(ability.tags, AbilityTag::SpawnOnTarget) ? castData.targetPosition
                                                                       : producer.CenterPosition();
  const float distance = ability.spawnDistance;
  const TileEntity* target = producer.TargetEntity();
  if (target && !Contains(ability.tags, AbilityTag::SpawnAnyDir)) {
    // Goes at most spawnDistance towards the target, and no farther than the target itself; its
    // height is left out.
    const Vector3 ahead =
        ClampMagnitude(target->CenterPosition() - producer.CenterPosition(), distance);
    position += {ahead.x, ahead.y, 0};
    if (ability.spawnLateralDistance != 0) {
      // The cross product with the upward axis gives a sideways direction: facing along +x, a
      // lateral distance of 2 shifts y by -2.
      position += Normalized(Cross(ahead, {0, 0, 1})) * ability.spawnLateralDistance;
    }
    return position;
  }
  TileWorld& world = producer.World();
  // A caller outside the simulation's course has to pass false, or its draws would shift all later
  // ones from the synchronised source.
  TileRandom& random = deterministic ? world.Random("AbilitySpawnPosition::GenerateSpawnPosition")
                                     : world.UnSyncedRandom();
  // Each axis is drawn on its own, so the area is a square: with a distance of 2 a corner lies
  // about 2.8 tiles away.
  position.x += random.Range(-distance, distance);
  position.y += random.Range(-distance, distance);
  return position;
}

void PrepProjectile(const AbilityTemplate& ability, TileEntity& projectile,
                    const CastData& castData, Vector3 spawnPoint) {
  // This link is what life steal follows from a projectile back to its producer.
  projectile.parentEntity = castData.producer;
  const int32_t shotsFired = ++castData.producer->Abilities().shotsFired;
  if (EntityProjectile* flight = EntityProjectile::Of(projectile)) {
    flight->shotCount = shotsFired;
    flight->SetSpawnPosition(spawnPoint);
    flight->SetTargetOffset(castData.targetOffset);
    flight->vfxNode = ability.vfxNode;
    flight->SetTargetEntity(castData.target);
  }
  // Hands the modifier on, so that what the projectile casts later can take it from there.
  projectile.SetCastingModifier(castData.modifier);
}

}  // namespace vorn
