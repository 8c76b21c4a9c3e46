/*
 * Waits in place for a target and casts once towards it. Each tick while waiting looks for a new
 * target if there is none to be had, then casts as soon as range and ability allow. A finished
 * cast completes the technique, a cancelled one sets it waiting again, and the subscription made
 * at the start turns the troops that come out into minions.
 */
#include "sim/movement/techniques/entity_spawner_navigation.h"

#include "foundation/collections/lists.h"
#include "records/config/combat.h"
#include "sim/combat/entity_minion.h"
#include "sim/world/entity/entity_position.h"

namespace vorn {

EntitySpawnerNavigation::EntitySpawnerNavigation(const config::TechniqueSpawner& technique)
    : TechniqueNavigation(technique), technique_(technique) {}

void EntitySpawnerNavigation::StartTechnique(Vector3 chosenPoint) {
  onSpawnedEntity_ =
      Entity().onSpawnedEntity.Subscribe([this](TileEntity& spawned) { MakeMinionOf(spawned); });
  FindSpecialAttackTarget(chosenPoint);
}

void EntitySpawnerNavigation::ApplyNavigation(float /*deltaTime*/) {
  if (phase_ != Phase::Waiting) return;
  if (!HasTargetableTarget()) FindSpecialAttackTarget(CenterPosition());
  if (!TargetEntity() || !IsTargetInRange() || !CanCastAtTarget()) return;

  const Vector3 target = TargetEntity()->CenterPosition();
  Position().FacePosition(target);
  // With the unit at (0, 0), the target at (8, 0) and a distanceFromSpawner of 2, the cast goes to
  // (2, 0).
  const Vector3 ahead =
      CenterPosition() + Normalized(target - CenterPosition()) * technique_.distanceFromSpawner;
  // Set before the cast, so that a callback that runs within Cast has the last word on the phase.
  phase_ = Phase::Casting;
  Cast(CreateCastData({ahead.x, ahead.y, 0}));
}

void EntitySpawnerNavigation::FindSpecialAttackTarget(Vector3 around) {
  if (const TileEntity* target = FindAndSetSpecialTarget(SearchAround(around))) {
    targetPosition = target->CenterPosition();
  }
}

void EntitySpawnerNavigation::MakeMinionOf(TileEntity& spawned) const {
  const config::TroopTemplate* troop = spawned.TemplateAsTroop();
  // Only troops that the ability itself lists become minions; whatever else the unit spawns is
  // left alone.
  if (troop && Ability() && Contains(Ability()->spawnTroops(), troop)) {
    spawned.Add<EntityMinion>(CenterPosition(), technique_.travelSpeed, technique_.activationTime);
  }
}

}  // namespace vorn
