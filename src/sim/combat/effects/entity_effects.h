// The effects that lie on one entity. It keeps them in order, and lets each in turn change the
// entity's attacks and resistances. It ticks only while one of them has something to do.
#pragma once

#include <span>
#include <string_view>

#include "sim/combat/effects/entity_effect.h"

namespace vorn {

// How an entity's effects would change any amount of damage that it deals.
struct DamageChanges {
  struct Change {
    float value;
    bool additive;  // otherwise a factor
  };

  float ApplyTo(float damage) const;

  SmallVector<Change, 4> changes;
};

class EntityEffects : public EntityComponent {
 public:
  EntityEffects() { SetTicking(false); }
  void SetParent(TileEntity& parent) override;
  void Tick(float deltaTime) override;
  // Ends every effect. They stay in the list: a projectile deals its damage after it has left.
  void OnRemoved() override;

  // The highest priority first, then the oldest. Casts and attacks may change it.
  std::span<EntityEffect* const> List() const { return list_; }

  // ---- Coming and going ----
  // For one made by World().New; templates go through the EffectsFactory. False, with nothing done,
  // on a removed entity.
  bool AddEffect(EntityEffect& effect);
  void AddPassiveEffects();
  // Carried out at the end of the next tick, so that nothing leaves the list while it is walked.
  void RemoveEffect(EntityEffect& effect);
  // The same for all that `matches`, from the last to the first.
  template <class Matches>
  void RemoveEffectsIf(Matches matches) {
    for (size_t i = list_.size(); i-- > 0;) {
      if (matches(*list_[i])) RemoveEffect(*list_[i]);
    }
  }
  // An effect calls this when it may need ticks again.
  void WakeFor(const EntityEffect& effect);

  // ---- What they change ----
  // Chances to refuse what has this resistibleType, or this stackKey.
  float GetResistance(std::string_view resistType) const;
  float GetEffectResistance(std::string_view stackKey) const;
  int32_t GetManaProduced(int32_t mana) const;

  void ModifyProduceAttack(AttackData& attack);
  void ModifyReceiveAttack(AttackData& attack);
  // Tries an attack of 1 on each effect. Whatever else they do with an attack really happens.
  DamageChanges CalculatePowerCoreDamage(TileEntity& target, std::string_view damageType,
                                         bool reflected);

  // ---- For views ----
  Event<EntityEffect&> effectAdded;
  Event<EntityEffect&> effectRemoved;  // not when all go at once, with the entity or its power core
  Event<EntityEffect&> effectAttackReceived;
  Event<EntityEffect&> effectAttackProduced;
  Event<EntityEffect&> effectDisplayReactiveVfx;

 private:
  void HandleCoreChanged();
  void RemoveRequestedEffects();
  EntityEffectList EndAllEffects();  // gives them; they are still in the list
  void ModifyAttack(AttackData& attack, bool (EntityEffect::*modify)(AttackData&),
                    Event<EntityEffect&>& modified);

  EntityEffectList list_;
  EntityEffectList removeList_;
  Subscription onCoreChanged_;
};

}  // namespace vorn
