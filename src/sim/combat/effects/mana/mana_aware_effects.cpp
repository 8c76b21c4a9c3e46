/*
 * Two effects that show a mana count for their bearer to the world's mana-aware components. The
 * elemental turns what it absorbs into a damage factor and a walking speed bonus, and at removal
 * picks the abilities to cast by how full it is. The other listens to the attacker's boosts,
 * counts them as stacks and lends the bearer another primary ability, which the next attack takes
 * back. Both sign off from the components in OnRemoved.
 */
#include "sim/combat/effects/mana/mana_aware_effects.h"

#include <algorithm>

#include "foundation/math/rounding.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/combat/abilities/attack_data.h"
#include "sim/combat/abilities/cast_data.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/combat/effects/effects_factory.h"
#include "sim/combat/effects/entity_effects.h"
#include "sim/movement/entity_navigation.h"
#include "sim/world/entity/entity_position.h"

namespace vorn {
namespace {

// With less of its mana than this, an elemental ends without casting anything.
constexpr float kNormalDeathShare = 0.33f;

void Register(const TileWorld& world, ManaAwareEntity& effect) {
  world.ForEachComponent<ManaAwareWorldComponent>(
      [&](ManaAwareWorldComponent& source) { source.RegisterManaAware(effect); });
}

void Unregister(const TileWorld& world, ManaAwareEntity& effect) {
  world.ForEachComponent<ManaAwareWorldComponent>(
      [&](ManaAwareWorldComponent& source) { source.UnregisterManaAware(effect); });
}

}  // namespace

// ---- Elemental ----

void EntityElementalEffect::SetParent(TileEntity& parent) {
  EntityEffect::SetParent(parent);
  Register(World(), *this);
}

void EntityElementalEffect::OnRemoved() {
  // SetSpeedBonus passes on the difference to the last bonus, so 0 takes out just what this effect
  // had put in.
  SetSpeedBonus(0);
  Unregister(World(), *this);
  // Full is tested first, since a full elemental would pass the second test too. With a maximum of
  // 100, 100 mana casts the first list, 50 the second and 20 nothing.
  if (mana_ >= MaxMana()) {
    CastAllAsBearer(Record().fullManaDeathAbility());
  } else if (static_cast<float>(mana_) >= static_cast<float>(MaxMana()) * kNormalDeathShare) {
    CastAllAsBearer(Record().normalManaDeathAbility());
  }
}

bool EntityElementalEffect::ProduceAttack(AttackData& attack) {
  attack.damage *= dmgMultiplier_;
  return true;
}

int32_t EntityElementalEffect::MaxMana() const {
  // The fraction is dropped, so that whole points can reach the maximum exactly: 99.9 counts as
  // 99.
  return TruncateToInt(Record().maxMana);
}

bool EntityElementalEffect::CanAbsorbMana(const TileEntity& giver, int32_t) const {
  return Position().IsInRange(giver, Record().manaRange);
}

void EntityElementalEffect::AbsorbMana(TileEntity&, int32_t totalManaAmount,
                                       std::span<ManaAwareEntity* const> shares) {
  // The total is offered whole, not divided: `shares` serves the trace alone. An offer of 0 or
  // less counts as 1. The next line stops at the maximum, so at 95 of 100 an offer of 20 gains 5.
  const int32_t offered = std::max(1, totalManaAmount);
  const int32_t gained = std::min(offered, MaxMana() - mana_);
  // A full elemental leaves here. As mana_ never falls, this keeps the full-mana effects below
  // from being added twice.
  if (gained == 0) return;

  mana_ += gained;
  const float fullness = static_cast<float>(mana_) / static_cast<float>(MaxMana());
  // At 50 of 100 mana, a dmgIncreaseMultiplier of 0.6 gives 0.5 * 0.6 + 1 = 1.3. The factor is
  // worked out anew from the fullness each time, so it doesn't compound.
  dmgMultiplier_ = fullness * Record().dmgIncreaseMultiplier + 1;
  SetSpeedBonus(fullness * Record().speedIncreaseMultiplier);
  World().Trace(*this, "Absorb mana", offered, "out of", totalManaAmount, "between", shares.size(),
                "(", mana_, "/", MaxMana(), ") dmgMultiplier", Round(dmgMultiplier_, 2),
                "speedMultiplierAdded", Round(speedMultiplierAdded_, 2));

  if (mana_ == MaxMana()) AddFullManaEffects();
  manaAdded.Raise(gained, &Entity());
}

void EntityElementalEffect::SetSpeedBonus(float bonus) {
  // A rise from 0.2 to 0.3 adds 0.1, which leaves alone what others have added to the same
  // multiplier.
  if (Navigation()) Navigation()->AddToWalkSpeedMultiplier(bonus - speedMultiplierAdded_);
  speedMultiplierAdded_ = bonus;
}

void EntityElementalEffect::AddFullManaEffects() {
  World().Trace(*this, "Max mana reached!");
  CastData& cast = CastData::CreateSelfCast(Entity());
  for (const config::EffectTemplate* effect : Record().fullManaEffect()) {
    World().EffectsCaster().Add(cast, effect);
  }
}

// ---- Absorbed boosts ----

void EntityAbsorbSpellCastEffect::SetParent(TileEntity& parent) {
  EntityEffect::SetParent(parent);
  if (WorldAttackerState* attacker = World().AttackerState()) {
    onBoostCasted_ = attacker->boostCasted.Subscribe(
        [this](const config::BattleBoost&) { HandleSpellCasted(); });
  }
  if (Record().showStacksInMana) Register(World(), *this);
}

void EntityAbsorbSpellCastEffect::OnRemoved() {
  // The subscription ends before the primary ability is restored, so that no later boost can lend
  // it again.
  onBoostCasted_.Reset();
  Unregister(World(), *this);
  RestorePrimaryAbility();
}

// At every attack, lent ability or not, which cuts the bearer's recovery short. Recorded battles
// rely on that.
bool EntityAbsorbSpellCastEffect::ProduceAttack(AttackData&) {
  return RestorePrimaryAbility();
}

int32_t EntityAbsorbSpellCastEffect::Mana() const {
  return Record().showStacksInMana ? TruncateToInt(stacks_) : 0;
}

int32_t EntityAbsorbSpellCastEffect::MaxMana() const {
  return Record().showStacksInMana ? TruncateToInt(Record().maximumStacks) : 0;
}

void EntityAbsorbSpellCastEffect::HandleSpellCasted() {
  if (stacks_ < Record().maximumStacks) GainStack();
  // The count after the gain decides: from 0, the first boost lends the ability and the second
  // doesn't. With a maximum of 1 the count stays at 1, and each further boost lends it again.
  if (stacks_ == 1) MakePrimary(Record().newAbilities());
  const config::AbilityTemplate* primary = Abilities().PrimaryAbility();
  if (primary && !Record().newAbilities().empty()) World().Trace(*this, primary->id);
  World().Trace(*this, "Absorb Spell Cast Stacks:", stacks_, "/", Record().maximumStacks);
}

void EntityAbsorbSpellCastEffect::GainStack() {
  ++stacks_;
  Effects().effectDisplayReactiveVfx.Raise(*this);
  if (Record().showStacksInMana) manaAdded.Raise(1, &Entity());
}

void EntityAbsorbSpellCastEffect::MakePrimary(AbilityList firstOf) const {
  if (!firstOf.empty() && firstOf.front()) Abilities().OverridePrimaryAbility(*firstOf.front());
}

bool EntityAbsorbSpellCastEffect::RestorePrimaryAbility() const {
  if (Record().newAbilities().empty()) return false;
  // Goes back to the first ability of the bearer's template, not to whatever was primary before
  // the loan.
  MakePrimary(GetAbilities(&Entity().Template()));
  return true;
}

}  // namespace vorn
