/*
 * Both effects put something on the bearer and withdraw it at removal. Tags are added and
 * withdrawn one by one, while the navigation is given one set of preferences at a time.
 */
#include "sim/combat/effects/modifiers/targeting_effects.h"

#include "sim/combat/abilities/entity_abilities.h"
#include "sim/movement/entity_navigation.h"

namespace vorn {

void EntityModifyTagEffect::SetParent(TileEntity& parent) {
  EntityEffect::SetParent(parent);
  for (const std::string& tag : Record().addTags) parent.AddEffectAddedTag(tag);
  for (const std::string& tag : Record().removeTags) parent.AddEffectRemovedTag(tag);
}

void EntityModifyTagEffect::OnRemoved() {
  for (const std::string& tag : Record().addTags) Entity().RemoveEffectAddedTag(tag);
  for (const std::string& tag : Record().removeTags) Entity().RemoveEffectRemovedTag(tag);
}

void EntityPreferenceEffect::SetParent(TileEntity& parent) {
  EntityEffect::SetParent(parent);
  // This is asked only on attachment: if the current ability ignores preferences now, the effect
  // doesn't set them later either.
  if (Navigation() && !Abilities().CurrentAbilityIgnorePreference()) {
    Navigation()->SetOverridePreferences(&Record().preferences);
  }
}

void EntityPreferenceEffect::OnRemoved() {
  if (Navigation()) Navigation()->SetOverridePreferences(nullptr);
}

}  // namespace vorn
