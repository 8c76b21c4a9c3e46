/*
 * Resistance is passed through the effect as a running value, which comes back changed if the
 * record lists the type or key, and as it was if not. On attachment the same modifier serves as
 * the chance to shake off effects.
 */
#include "sim/combat/effects/modifiers/entity_resist_effect.h"

#include "foundation/collections/lists.h"
#include "sim/combat/effects/entity_effects.h"

namespace vorn {

void EntityResistEffect::SetParent(TileEntity& parent) {
  EntityEffect::SetParent(parent);
  for (const std::string& key : Record().effectStackKeys) {
    // Each key has its own roll, so one may go while another stays.
    if (!World().Random("EntityResistEffect::SetParent").Chance(Record().modifier)) continue;
    Effects().RemoveEffectsIf(
        [&](const EntityEffect& effect) { return !key.empty() && effect.StackKey() == key; });
  }
}

float EntityResistEffect::GetResistance(std::string_view resistType, float current) const {
  return Contains(Record().resistTypes, resistType) ? Modified(current) : current;
}

float EntityResistEffect::GetEffectResistance(std::string_view stackKey, float current) const {
  return Contains(Record().effectStackKeys, stackKey) ? Modified(current) : current;
}

float EntityResistEffect::Modified(float resistance) const {
  // From 0.5, a modifier of 0.2 gives 0.1 when multiplicative and 0.7 otherwise.
  return Record().multiplicative ? resistance * Record().modifier : resistance + Record().modifier;
}

}  // namespace vorn
