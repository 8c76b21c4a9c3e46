// A condition that lies on one entity, its bearer, for a time or until something ends it. It is not
// in the entity's list of components but in its EntityEffects. Each kind overrides what it changes.
#pragma once

#include <cstdint>
#include <string_view>

#include "foundation/collections/small_vector.h"
#include "sim/world/entity/entity_component.h"

namespace vorn {

class EntityEffect;
struct AttackData;

using EntityEffectList = SmallVector<EntityEffect*, 4>;

// What effects add to the numbers that a screen shows of an entity.
struct EffectStats {
  const config::EntityTemplate* entityTemplate = nullptr;  // the level shown; null: the bearer's
  float healthAdd = 0;
  float dmgMulti = 1;
  float castSpeedMulti = 1;
  float walkSpeedMulti = 1;
};

class EntityEffect : public EntityComponent {
 public:
  // ---- Where it comes from; one that code made has no template, cast or producer ----
  const config::EffectTemplate* EffectTemplate() const { return template_; }
  std::string_view TemplateId() const;
  std::string_view StackKey() const;
  // Shared with all effects of the cast. A refresh changes its producer and modifier.
  CastData* Cast() const { return cast_; }
  TileEntity* Producer() const;
  const config::CastModifier* Modifier() const;
  // The same for all that one cast made of one template.
  int32_t StackGroup() const { return stackGroup_; }

  // Both before it is attached. The multiplier is that on the producer's damage.
  void SetOrigin(CastData& cast, int32_t stackGroup);
  virtual void ApplyMultiplier(float /*multiplier*/) {}

  // ---- Its life ----
  // Draws the running time. The producer's durationMultiplier scales it afterwards, and a refresh
  // may prolong it.
  void SetParent(TileEntity& parent) override;
  void Tick(float deltaTime) override;  // counts it down
  // False while Tick would do nothing at all.
  virtual bool NeedsTick() const { return timeLeft_ > 0; }

  float TimeLeft() const { return timeLeft_; }  // [s]; not above 0: it doesn't run out
  void SetTimeLeft(float seconds);
  // It goes on acting until the end of the next tick of its bearer's effects.
  void Remove();
  // Somebody else has refreshed a stack that its bearer had produced.
  virtual void EffectHasBeenRefreshedFromElsewhere() {}

  // ---- What it changes; the highest priority comes first ----
  virtual int32_t Priority() const;
  // True when it acted on the attack, which views may show.
  virtual bool ProduceAttack(AttackData& /*attack*/) { return false; }
  virtual bool ReceiveAttack(AttackData& /*attack*/) { return false; }
  // Whether ProduceAttack adds an amount, rather than applying a factor.
  virtual bool AddsToProducedDamage() const { return false; }

  // Each takes what the effects before it left.
  virtual int32_t GetManaProduced(int32_t current) const { return current; }
  virtual float GetResistance(std::string_view /*resistType*/, float current) const {
    return current;
  }
  virtual float GetEffectResistance(std::string_view /*stackKey*/, float current) const {
    return current;
  }
  virtual void ApplyToEntityStatSetting(EffectStats& /*stats*/) const {}

 protected:
  EntityEffect() = default;
  explicit EntityEffect(const config::EffectTemplate& effectTemplate)
      : template_(&effectTemplate) {}

  // Casts them one after the other, here and now. They may hold nulls.
  void CastAll(AbilityList abilities, CastData& cast) const;
  // The same by the bearer on itself, and announced as its casts, so that views show them.
  void CastAllAsBearer(AbilityList abilities) const;
  // The effect's own cast, or the bearer's on itself, which may keep the multipliers of the former.
  CastData& ChooseCast(bool useOriginalCaster, bool useOriginalModifier) const;

 private:
  const config::EffectTemplate* const template_ = nullptr;
  CastData* cast_ = nullptr;
  int32_t stackGroup_ = 0;
  float timeLeft_ = 0;
};

// The base of a kind that one component of a template describes, such as
// `&config::EffectTemplate::speedEffect`. It is only made for a template that has this component.
template <auto Component>
class EffectOf : public EntityEffect {
 public:
  explicit EffectOf(const config::EffectTemplate& effectTemplate) : EntityEffect(effectTemplate) {}

  const auto& Record() const { return *(EffectTemplate()->*Component); }
};

}  // namespace vorn
