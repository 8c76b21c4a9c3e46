#include "sim/movement/techniques/entity_healer_navigation.h"

#include "records/config/combat.h"
#include "sim/combat/abilities/cast_data.h"

namespace vorn {

EntityHealerNavigation::EntityHealerNavigation(const config::TechniqueHealer& technique)
    : TechniqueNavigation(technique),
      maxNumCasts_(technique.maxNumCasts),
      startCountdown_(technique.delayBeforeSpawning),
      endCountdown_(technique.delayAfterSpawning) {}

void EntityHealerNavigation::Tick(float deltaTime) {
  CountDown(startCountdown_, deltaTime);
  if (HasCastAll()) CountDown(endCountdown_, deltaTime);
  ApplyNavigation(deltaTime);
}

// It goes on during the pause after its last cast; the end of the technique cuts that short.
void EntityHealerNavigation::ApplyNavigation(float /*deltaTime*/) {
  if (Busy()) return;
  if (!HasTargetableTarget()) {
    FindSpecialAttackTarget(CenterPosition());
    if (!TargetEntity()) ++castsDone_;
  }
  TileEntity* target = TargetEntity();
  if (!target || !IsTargetInRange() || !CanCastAtTarget() || startCountdown_ > 0) return;
  // Unlike those of other techniques, these casts gain nothing by its level.
  Cast(CastData::Create(Entity(), target, target->CenterPosition()));
}

void EntityHealerNavigation::OnCastComplete(const CastData& castData) {
  targetsCast_.push_back(castData.target);
  ++castsDone_;
  SetTargetEntity(nullptr);
  FindSpecialAttackTarget(CenterPosition());
}

void EntityHealerNavigation::FindSpecialAttackTarget(Vector3 around) {
  TargetSearch search = SearchAround(around);
  search.toExclude = targetsCast_;
  if (const TileEntity* target = FindAndSetSpecialTarget(search)) {
    targetPosition = target->CenterPosition();
  }
}

}  // namespace vorn
