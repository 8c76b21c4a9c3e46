/*
 * Keeps an entity's effects in order of priority, ticks them and passes attacks, mana and
 * resistances through them in that order. RemoveEffect only queues a request, and the queue is
 * worked off at the end of Tick. The component stops ticking when nothing needs it, so a new
 * effect, a changed time or a request for removal has to wake it. A change of the power core
 * bypasses the queue: it ends the present effects at once and adds the passive ones anew.
 */
#include "sim/combat/effects/entity_effects.h"

#include <algorithm>
#include <functional>

#include "foundation/collections/lists.h"
#include "sim/combat/abilities/attack_data.h"
#include "sim/combat/abilities/cast_data.h"
#include "sim/combat/effects/effects_factory.h"
#include "sim/world/determinism_log.h"
#include "sim/world/world_determinism.h"

namespace vorn {
namespace {

// The end of one effect may bring another and end that too, which a config can make go on for ever.
constexpr size_t kMaxRemovalsPerTick = 1000;

}  // namespace

float DamageChanges::ApplyTo(float damage) const {
  for (const Change& change : changes) {
    // The order matters: 100 with +20 and then a factor of 1.5 gives 180, the other way round 170.
    damage = change.additive ? damage + change.value : damage * change.value;
  }
  return damage;
}

void EntityEffects::SetParent(TileEntity& parent) {
  EntityComponent::SetParent(parent);
  if (parent.TemplateAsProjectile()) return;  // they are many, and none has a power core
  onCoreChanged_ = parent.onPowerCoreChanged.Subscribe([this] { HandleCoreChanged(); });
}

void EntityEffects::Tick(float deltaTime) {
  for (size_t i = list_.size(); i-- > 0;) {
    // The size is checked again at each step, in case a Tick has shortened the list.
    if (i < list_.size()) list_[i]->Tick(deltaTime);
  }
  // After the ticks and before the check below, so that effects that ran out just now are gone and
  // no longer keep the component awake.
  RemoveRequestedEffects();
  // Requests beyond the limit per tick stay queued, and without further ticks they would never be
  // carried out.
  SetTicking(!removeList_.empty() ||
             std::any_of(list_.begin(), list_.end(), std::mem_fn(&EntityEffect::NeedsTick)));
}

void EntityEffects::OnRemoved() {
  // First, so that a core change while the effects end can't bring the passive ones back onto an
  // entity that is leaving.
  onCoreChanged_.Reset();
  EndAllEffects();
}

bool EntityEffects::AddEffect(EntityEffect& effect) {
  if (Entity().IsRemoved()) return false;
  // Behind those of equal priority, which thus keep their order of arrival: a new 3 among 5, 3, 3,
  // 1 goes just before the 1.
  const auto firstOfLowerPriority = std::find_if(
      list_.begin(), list_.end(),
      [&](const EntityEffect* other) { return other->Priority() < effect.Priority(); });
  list_.insert(firstOfLowerPriority, &effect);
  effect.SetParent(Entity());
  // SetParent writes the drawn time directly, without waking anything, so that is done here.
  WakeFor(effect);
  World().Trace(*this, "Gains effect", effect, "->", effect.TemplateId());
  effectAdded.Raise(effect);
  return true;
}

void EntityEffects::AddPassiveEffects() {
  const auto passiveEffects = Entity().GetPassiveEffects();
  if (passiveEffects.empty()) return;
  if (World().Determinism().Paused()) {
    World().Trace("Not spawning passive effects as world determinism is off.");
    return;
  }
  CastData& cast = CastData::CreateSelfCast(Entity());
  for (const config::EffectTemplate* effect : passiveEffects) {
    World().EffectsCaster().Add(cast, effect);
  }
}

void EntityEffects::RemoveEffect(EntityEffect& effect) {
  removeList_.push_back(&effect);
  SetTicking(true);
}

void EntityEffects::WakeFor(const EntityEffect& effect) {
  if (effect.NeedsTick()) SetTicking(true);
}

void EntityEffects::RemoveRequestedEffects() {
  for (size_t done = 0; done < kMaxRemovalsPerTick && !removeList_.empty(); ++done) {
    EntityEffect& effect = *removeList_.front();
    removeList_.erase(removeList_.begin());
    // An effect may have been requested twice, or ended by a core change in between. It is then no
    // longer in the list and is skipped, so its OnRemoved doesn't run again. Taking it out first
    // also means that whatever OnRemoved casts no longer meets it.
    if (!RemoveFirst(list_, &effect)) continue;
    effect.OnRemoved();
    World().Trace(*this, "Lost effect", effect, "->", effect.TemplateId());
    effectRemoved.Raise(effect);
  }
}

EntityEffectList EntityEffects::EndAllEffects() {
  const EntityEffectList ending = list_;  // what they cast as they end may add to the list
  // Ends them directly, without the trace and the effectRemoved event of a requested removal. The
  // list itself is left as it is, and the caller gets those that ended.
  for (EntityEffect* effect : ending) effect->OnRemoved();
  return ending;
}

void EntityEffects::HandleCoreChanged() {
  // Only the effects that were ended are taken out; one that joined during their end stays.
  for (EntityEffect* ended : EndAllEffects()) RemoveFirst(list_, ended);
  AddPassiveEffects();
}

float EntityEffects::GetResistance(std::string_view resistType) const {
  float resistance = 0;
  if (resistType.empty()) return resistance;
  for (const EntityEffect* effect : list_) {
    resistance = effect->GetResistance(resistType, resistance);
  }
  if (resistance != 0 && World().Settings().trace) {
    World().Trace(*this, "GetResistance to", resistType, "=", LogNumber(resistance * 100, 2),
                  "between");
  }
  return resistance;
}

float EntityEffects::GetEffectResistance(std::string_view stackKey) const {
  float resistance = 0;
  if (stackKey.empty()) return resistance;
  for (const EntityEffect* effect : list_) {
    resistance = effect->GetEffectResistance(stackKey, resistance);
  }
  return resistance;
}

int32_t EntityEffects::GetManaProduced(int32_t mana) const {
  for (const EntityEffect* effect : list_) mana = effect->GetManaProduced(mana);
  return mana;
}

void EntityEffects::ModifyProduceAttack(AttackData& attack) {
  ModifyAttack(attack, &EntityEffect::ProduceAttack, effectAttackProduced);
}

void EntityEffects::ModifyReceiveAttack(AttackData& attack) {
  ModifyAttack(attack, &EntityEffect::ReceiveAttack, effectAttackReceived);
}

// An effect that joins on the way takes its place in the order, and may push the last one out of
// this walk. Recorded battles rely on that.
void EntityEffects::ModifyAttack(AttackData& attack, bool (EntityEffect::*modify)(AttackData&),
                                 Event<EntityEffect&>& modified) {
  // The count is fixed at the start, so the walk doesn't grow with the list. If C joins between A
  // and B while A acts, the walk covers A and C.
  for (size_t i = 0, count = list_.size(); i < count && i < list_.size(); ++i) {
    EntityEffect& effect = *list_[i];
    if ((effect.*modify)(attack)) modified.Raise(effect);
  }
}

DamageChanges EntityEffects::CalculatePowerCoreDamage(TileEntity& target,
                                                      std::string_view damageType, bool reflected) {
  // A raw damage of 1 lets a factor be read straight from the result.
  AttackData probe(&Entity(), &target, 1, damageType, 0);
  probe.reflected = reflected;
  probe.fromCombiner = Entity().TemplateAsCombiner() != nullptr;
  probe.GeneratePosition();

  DamageChanges found;
  // Walks a copy, since an effect may change the list while it acts on the probe.
  for (EntityEffect* effect : EntityEffectList(list_)) {
    // Reset for each effect, so that its share is measured alone. One that adds 20 leaves 21 and
    // is noted as +20; one that applies 1.5 leaves 1.5 and is noted as that factor.
    probe.damage = probe.rawDamage;
    if (!effect->ProduceAttack(probe)) continue;
    const bool additive = effect->AddsToProducedDamage();
    found.changes.push_back({additive ? probe.damage - probe.rawDamage : probe.damage, additive});
  }
  return found;
}

}  // namespace vorn
