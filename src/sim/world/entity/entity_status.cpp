/*
 * Holds an entity's health and threat, the locks that make it busy and its highlight in the UI.
 * Once the entity is attached, changes of health made here end in OnHealthChanged, which clamps
 * the value, tells listeners and, at zero, reports the death once and removes the entity. Attacks
 * are altered twice: ProduceAttack applies the attacker's multipliers and effects before handing
 * the attack on, and ReceiveAttack applies the victim's before subtracting the damage. On both
 * sides a parent entity has its say as well.
 */
#include "sim/world/entity/entity_status.h"

#include <algorithm>

#include "config/entities/troops.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "records/config/entity.h"
#include "records/config/view.h"
#include "sim/combat/abilities/attack_data.h"
#include "sim/combat/effects/entity_effects.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/tile_task.h"

namespace vorn {
namespace {

// The troop's identity goes first, then the combiner; null means that the unit shows no reactions.
const config::TroopReactionAnimationGroup* ReactionsOf(const TileEntity& unit) {
  if (const auto* identity = GetTroopIdentity(unit.TemplateAsTroop())) {
    return identity->troopOnTroopReactionAnimationGroup();
  }
  const auto* level = unit.TemplateAsCombiner();
  return level && level->combiner() ? level->combiner()->troopOnTroopReactionAnimationGroup()
                                    : nullptr;
}

}  // namespace

EntityStatus::EntityStatus(const config::EntityTemplate& entityTemplate)
    : maxHealth_(static_cast<float>(entityTemplate.hp)) {}

void EntityStatus::SetParent(TileEntity& parent) {
  EntityComponent::SetParent(parent);
  maxHealth_ = static_cast<float>(parent.Template().hp) * Owner().maxHealthMultiplier;
  // Set directly and not through OnHealthChanged, so an entity with 0 hp isn't killed on entering
  // the world.
  health_ = std::max(0.0f, maxHealth_);
  // -1 stands for "not set": a threat given before attaching is kept.
  if (threat != -1) return;
  if (const config::BuildingTemplate* building = parent.TemplateAsBuilding()) {
    threat = static_cast<float>(building->defensiveValue);
  } else if (parent.IsUnit()) {
    threat = GetThreat(&parent.Template());
  }
}

// ---- Health ----

void EntityStatus::SetHealth(float value) {
  health_ = value;
  OnHealthChanged(nullptr, true);
}

// `value` is a change, positive for healing, and is reported as negative damage. At 90 of 100
// health a value of 20 gives 100, while the event carries the full -20. Nothing is reported when
// full health stays full. The event comes before the change.
void EntityStatus::SetHealthAsReceivedAttack(float value, const AttackData& oldData) {
  const float health = std::min(maxHealth_, health_ + value);
  if (health_ != health || health_ != maxHealth_) {
    Owner().ownedEntityReceivedAttack.Raise(
        AttackData(oldData.attacker, &Entity(), -value, oldData.type, oldData.shake));
  }
  SetHealth(health);
}

// A raise lifts health by the same amount: 80 of 100 plus 50 becomes 130 of 150. A cut just trims
// what exceeds the new maximum, so minus 50 leaves 50 of 50.
void EntityStatus::AddMaxhealth(float amountToAdd) {
  maxHealth_ += amountToAdd;
  if (health_ > maxHealth_) {
    health_ = maxHealth_;
  } else if (amountToAdd > 0) {
    health_ += amountToAdd;
  }
  OnHealthChanged(nullptr, false);
}

void EntityStatus::DoRatioDamage(float ratio, float minThreshold) {
  if (!Alive()) return;
  const auto hp = static_cast<float>(Entity().Template().hp);
  const float reduced = health_ - hp * ratio;
  const float floor = hp * minThreshold;
  // Both amounts are parts of the template's hp, not of maxHealth_. With 200 hp, a ratio of 0.5
  // and a threshold of 0.2, health of 120 would fall to 20 and stops at 40. Health of 30 is
  // already below that floor, and the outer min keeps it from being raised.
  health_ = std::min(health_, reduced >= floor ? reduced : floor);
  OnHealthChanged(nullptr, false);
}

TickRoutine EntityStatus::Repair() {
  const float pace = World().UnSyncedRandom().Range(0.8f, 1.2f);
  // The pace is drawn once per repair. With a default of 10 seconds, a repair from zero takes
  // between 8 and 12; a half-damaged entity needs half of that.
  const float perSecond =
      maxHealth_ / (World().Data().WorldConfig().defaultRepairingSeconds * pace);
  while (true) {
    SetHealth(std::min(health_ + perSecond * World().TickDeltaTime(), maxHealth_));
    if (HealthRatio() >= 1) co_return;
    co_yield kNextTick;
  }
}

void EntityStatus::OnHealthChanged(const AttackData* attack, bool setHealth) {
  health_ = health_ < 0 ? 0 : std::min(health_, maxHealth_);
  if (!leftWorld_) healthChanged.Raise(*this);
  // Read again after the event: a listener that restores health there averts the death.
  if (health_ > 0) return;

  // The clamp above leaves a negative value when the maximum itself is negative.
  health_ = 0;
  if (attack) {
    // Set before `killed` is raised, so its listeners can already read it.
    if (attack->attacker && attack->fromCombiner) blockMana = true;
  } else if (setHealth && World().Settings().trace) {
    Logger::LogCh(LogChannels::Health, "healthChanged=", health_);
  }
  // The flag goes up before the events, so a listener that changes health again can't report a
  // second death. The owner hears of it even after the entity has left the world.
  if (!std::exchange(killed_, true)) {
    if (!leftWorld_) killed.Raise(*this);
    Owner().ownedEntityKilled.Raise(Entity());
  }
  Entity().Remove();
}

// ---- Attacks ----

void EntityStatus::ProduceAttack(AttackData& attack) {
  ModifyProduceAttack(attack);
  if (attack.damage != attack.rawDamage) {
    World().Trace(*this, "Attack production modified from", attack.rawDamage, "to", attack.damage);
  }
  attack.ReceiveOnTarget();
}

void EntityStatus::ModifyProduceAttack(AttackData& attack) {
  TileEntity& entity = Entity();
  // An attack by a child counts as the parent's own too, so both multipliers apply: 10 damage with
  // 1.5 on the child and 2 on the parent becomes 30. A grandparent adds its effects but not its
  // multiplier. Attacks on oneself are not multiplied here.
  const bool isOwnAttack =
      attack.attacker == &entity || (attack.attacker && attack.attacker->parentEntity == &entity);
  if (attack.damage != 0 && isOwnAttack && attack.target != &entity) {
    attack.damage *= entity.Template().damageMultiplier;
  }
  LetParentModify(attack, &EntityStatus::ModifyProduceAttack);
  Effects().ModifyProduceAttack(attack);
}

void EntityStatus::ModifyReceiveAttack(AttackData& attack) {
  LetParentModify(attack, &EntityStatus::ModifyReceiveAttack);
  Effects().ModifyReceiveAttack(attack);
}

void EntityStatus::LetParentModify(AttackData& attack, void (EntityStatus::*modify)(AttackData&)) {
  const TileEntity* parent = Entity().parentEntity;
  if (!parent) return;
  // Effects can tell by this flag that the attack came from a child. The old value is put back
  // because calls nest: a parent called by its child must still see true after asking its own
  // parent.
  const bool wasInherited = std::exchange(attack.inherited, true);
  (parent->Status().*modify)(attack);
  attack.inherited = wasInherited;
}

float EntityStatus::ReceiveAttack(AttackData& attack) {
  // An entity without maximum health can still be attacked, though it has no health left.
  if ((Dead() && maxHealth_ > 0) || Entity().IsRemoved()) return 0;
  const float unmodified = attack.damage;
  ModifyReceiveAttack(attack);
  const float damage = attack.damage;
  if (damage != unmodified) {
    World().Trace(*this, "Attack receiving modified from", unmodified, "to", damage);
  }

  const float before = health_;
  // Not clamped yet: 30 health minus 50 damage shows -20 to the trace and to listeners of
  // receivedAttack. The return value is likewise the full 50.
  health_ = before - damage;
  World().Trace(*this, "Received", damage, "dmg. Health is now", health_);
  receivedAttack.Raise(*this, attack);
  OnHealthChanged(&attack, false);
  // Silent just when full health stayed full.
  if (before != health_ || health_ != maxHealth_) Owner().ownedEntityReceivedAttack.Raise(attack);
  return damage;
}

void EntityStatus::ReactToAttackStart(const config::AbilityTemplate& ability) {
  const auto* reactions = ReactionsOf(Entity());
  if (!reactions || ability.troopAttackType == config::TroopOnTroopAttackType::AtkNone) return;
  const auto* reaction = Find(reactions->parameters, [&](const auto& parameter) {
    return parameter.attackType == ability.troopAttackType;
  });
  if (!reaction) return;
  Entity().onAnimationEvent.Raise("ReactionT");
  Entity().onAnimationEvent.Raise(reaction->animatorParameter);
}

// ---- Locks ----

void EntityStatus::Locks::Add(const EntityComponent& component) {
  // A component holds a lock once however often it adds it, so one Remove frees it.
  if (!Contains(holders, &component)) holders.push_back(&component);
}

void EntityStatus::Locks::Remove(const EntityComponent& component) {
  RemoveFirst(holders, &component);
}

EntityStatusBusyReason EntityStatus::GetBusyReason(const EntityComponent* component) const {
  const EntityComponent* holder = busyLocks_.OtherThan(component);
  return holder ? holder->BusyReason() : EntityStatusBusyReason::NotBusy;
}

bool EntityStatus::BusyBlocksTechniqueDeploy(const EntityComponent* component) const {
  // Asks all other holders, since the one that GetBusyReason picks need not be the one that
  // blocks.
  return std::ranges::any_of(busyLocks_.holders, [&](const EntityComponent* holder) {
    return holder != component && holder->BlockTechniqueDeploy();
  });
}

EntityStatusBusyReason EntityStatus::GetUserAbilityBusyReason(
    const EntityComponent* component) const {
  const EntityComponent* holder = userLocks_.OtherThan(component);
  return holder ? holder->UserAbilityBusyReason() : EntityStatusBusyReason::NotBusy;
}

void EntityStatus::SetTargetedFromUI(HighlightMode mode, HighlightTargeter targeter) {
  if (mode == targetedFromUI_ && targeter == uiTargeter_) return;
  targetedFromUI_ = mode;
  uiTargeter_ = targeter;
  // After leaving the world the new state is still stored, but nobody is told.
  if (!leftWorld_) targetedFromUIChanged.Raise(Entity(), mode, targeter);
}

}  // namespace vorn
