/*
 * Keeps entities from acting by means of busy lockers on their status. Sleep and disruption also
 * give up the collider and the standing as a target, through `LeaveFight` and its reverse,
 * `RejoinFight`. The sleeping guard falls asleep on its first tick; an attack or an enemy in range
 * calls `Wake`, and a following tick then removes the effect.
 */
#include "sim/combat/effects/control/sleep_effects.h"

#include <utility>

#include "sim/combat/abilities/cast_data.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/combat/effects/entity_effects.h"
#include "sim/world/entity/entity_nav_obstacle.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/space/tile_map.h"

namespace vorn {
namespace {

// The lock is the key to undo this: `RejoinFight` must be given the same one.
void LeaveFight(TileEntity& entity, const EntityComponent& lock) {
  entity.Status().AddBusyLocker(lock);
  entity.Position().ReleaseCollider();
  entity.Status().ReleaseTargetable();
}

void RejoinFight(TileEntity& entity, const EntityComponent& lock) {
  entity.Status().RemoveBusyLocker(lock);
  entity.Position().RetainCollider();
  entity.Status().RetainTargetable();
}

}  // namespace

// ---- Sleep ----

void EntitySleepEffect::SetParent(TileEntity& parent) {
  EntityEffect::SetParent(parent);
  LeaveFight(parent, Status());
}

void EntitySleepEffect::OnRemoved() {
  RejoinFight(Entity(), Status());
}

// ---- Disruption ----

void EntityDisruptionEffect::SetParent(TileEntity& parent) {
  EntityEffect::SetParent(parent);
  // Locks with the effect itself, so disruptions that overlap hold one lock each, unlike sleeps.
  LeaveFight(parent, *this);
  if (auto* obstacle = parent.FindComponent<EntityNavObstacle>()) obstacle->OnDisrupted();
}

void EntityDisruptionEffect::OnRemoved() {
  RejoinFight(Entity(), *this);
  // Cast after rejoining, when this effect no longer keeps the bearer busy.
  CastAll(Record().abilitiesOnFinish(), CastData::CreateSelfCast(Entity()));
}

// ---- Sleeping guard ----

void EntitySleepingGuardEffect::Tick(float deltaTime) {
  EntityEffect::Tick(deltaTime);
  if (!std::exchange(started_, true)) FallAsleep();
  if (awake_) {
    // Looks on ticks 9, 19, 29 and so on, whenever the guard itself began.
    Remove();
  } else if (Record().awakeRange > 0 && (World().TickNumber() + 1) % kTicksBetweenLooks == 0) {
    if (IsEnemyNear()) Wake();
  }
}

bool EntitySleepingGuardEffect::NeedsTick() const {
  // A guard without a range needs no ticks of its own between falling asleep and waking; `awake_`
  // asks for them again so that it can be removed.
  return !started_ || awake_ || Record().awakeRange > 0 || EntityEffect::NeedsTick();
}

void EntitySleepingGuardEffect::OnRemoved() {
  Status().RemoveBusyLocker(*this);
}

bool EntitySleepingGuardEffect::ReceiveAttack(AttackData&) {
  Wake();
  return true;
}

void EntitySleepingGuardEffect::FallAsleep() {
  // With a sleeping ability no locker is added here; what the bearer does meanwhile is up to that
  // ability.
  if (const config::AbilityTemplate* sleeping = Record().sleepingAbility()) {
    Abilities().CastCustomAbility(*sleeping, CastData::CreateSelfCast(Entity()));
  } else {
    Status().AddBusyLocker(*this);
  }
}

bool EntitySleepingGuardEffect::IsEnemyNear() const {
  // Leaves out the bearer's own side; the first entity found settles the answer and ends the
  // search.
  const SearchRange range{
      .max = Record().awakeRange, .usePhysicalRadius = true, .except = &Owner()};
  bool found = false;
  Tiles().ForEachEntityInRange(CenterPosition(), range, [&](TileEntity&, float) {
    found = true;
    return false;
  });
  return found;
}

void EntitySleepingGuardEffect::Wake() {
  if (std::exchange(awake_, true)) return;  // first: what it casts may hit the bearer itself
  Effects().WakeFor(*this);
  Status().RemoveBusyLocker(*this);
  if (const config::AbilityTemplate* awaking = Record().awakingAbility()) {
    World().Trace(*this, awaking->id);
    Abilities().CastCustomAbility(*awaking, CastData::CreateSelfCast(Entity()));
  }
}

}  // namespace vorn
