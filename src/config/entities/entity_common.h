// What there is to know of an entity by the record of its level, be it a building, a troop, a
// combiner or a projectile: each keeps it in another place. Without a record, or when a link on the
// way is missing, the answer is null, 0 or empty unless said otherwise.
#pragma once

#include <span>
#include <string>
#include <string_view>

#include "records/forward.h"

namespace vorn {

// Both may hold nulls, where the config names a record that doesn't exist.
using AbilityList = std::span<const config::AbilityTemplate* const>;
using EffectList = std::span<const config::EffectTemplate* const>;

// Projectiles have none.
const config::EntityCommonTemplate* GetCommon(const config::EntityTemplate* entity);

// Text keys.
std::string_view GetName(const config::EntityTemplate* entity);
std::string_view GetDescription(const config::EntityTemplate* entity);

std::span<const std::string> GetTags(const config::EntityTemplate* entity);
bool HasTag(const config::EntityTemplate* entity, std::string_view tag);

float GetThreat(const config::EntityTemplate* entity);
float GetPhysicalRadius(const config::EntityTemplate* entity);          // 1 without common data
float GetProjectileTargetHeight(const config::EntityTemplate* entity);  // likewise
float GetSpeed(const config::EntityTemplate* entity);                   // [tiles/s]
const config::FeedbackLayer* GetFeedbackLayer(const config::EntityTemplate* entity);
std::string_view GetSoundKey(const config::EntityTemplate* entity);
const config::FloatRange* GetBaseDmgStat(const config::EntityTemplate* entity);

const config::EntityCombatAbilitiesTemplate* GetCombatAbilities(
    const config::EntityTemplate* entity);
float GetDodgeChance(const config::EntityTemplate* entity);
AbilityList GetAbilities(const config::EntityTemplate* entity);
AbilityList GetAbilitiesOnDestroy(const config::EntityTemplate* entity);
AbilityList GetAbilitiesProjectileWithinProximity(const config::EntityTemplate* entity);
EffectList GetPassiveEffects(const config::EntityTemplate* entity);

// The look that the player chose for a building. It comes with lists of its own, which replace the
// building's even where they are empty.
const config::EntityVariantTemplate* GetVariant(const config::EntityTemplate* entity,
                                                std::string_view variantName);
AbilityList GetAbilities(const config::EntityTemplate* entity, std::string_view variantName);
AbilityList GetAbilitiesOnDestroy(const config::EntityTemplate* entity,
                                  std::string_view variantName);
AbilityList GetAbilitiesProjectileWithinProximity(const config::EntityTemplate* entity,
                                                  std::string_view variantName);
EffectList GetPassiveEffects(const config::EntityTemplate* entity, std::string_view variantName);

}  // namespace vorn
