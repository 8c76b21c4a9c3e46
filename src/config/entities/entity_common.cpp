/*
 * Gives troops, buildings, combiners and projectiles one set of accessors, although each kind
 * keeps its data elsewhere. Two functions do most of the finding: GetCommon for names, tags and
 * sizes, and GetCombatAbilities for abilities and effects. The other accessors mostly read a field
 * from their result and return a default when it is null. Overloads with a variant name ask the
 * building's variant first and turn to the plain accessor when there is none.
 */
#include "config/entities/entity_common.h"

#include "config/entities/troops.h"
#include "foundation/collections/lists.h"
#include "records/config/combat.h"
#include "records/config/entity.h"

namespace vorn {

using veskel::As;

// The record hangs on what the levels share: a troop's identity, a building's upgrade path or a
// combiner's identity. Projectiles have none here, so callers that support them read the
// projectile's own fields.
const config::EntityCommonTemplate* GetCommon(const config::EntityTemplate* entity) {
  if (const auto* troop = As<config::TroopTemplate>(entity)) {
    const config::TroopIdentityTemplate* identity = GetTroopIdentity(troop);
    return identity ? identity->entityCommon() : nullptr;
  }
  if (const auto* building = As<config::BuildingTemplate>(entity)) {
    const config::BuildingUpgradePath* line = building->buildingUpgradePath();
    return line ? line->entityCommon() : nullptr;
  }
  if (const auto* level = As<config::CombinerLevelTemplate>(entity)) {
    return level->combiner() ? level->combiner()->entityCommon() : nullptr;
  }
  return nullptr;
}

// The view refers to the text in the config record and must not outlive it. Without common data it
// is empty.
std::string_view GetName(const config::EntityTemplate* entity) {
  const config::EntityCommonTemplate* common = GetCommon(entity);
  return common ? std::string_view(common->name) : std::string_view();
}

std::string_view GetDescription(const config::EntityTemplate* entity) {
  if (const auto* identity = GetTroopIdentity(As<config::TroopTemplate>(entity))) {
    // An empty description doesn't end the search: the troop skips the building branch and gets
    // the common text below. The same holds for a building whose line has none, while combiners go
    // straight to the common text.
    if (!identity->description.empty()) return identity->description;
  } else if (const auto* building = As<config::BuildingTemplate>(entity)) {
    const config::BuildingUpgradePath* line = building->buildingUpgradePath();
    if (line && !line->description.empty()) return line->description;
  }
  const config::EntityCommonTemplate* common = GetCommon(entity);
  return common ? std::string_view(common->description) : std::string_view();
}

std::span<const std::string> GetTags(const config::EntityTemplate* entity) {
  const config::EntityCommonTemplate* common = GetCommon(entity);
  // The span refers to the record's own list, so nothing is copied, and it is valid only as long
  // as the record.
  return common ? std::span<const std::string>(common->tags) : std::span<const std::string>();
}

bool HasTag(const config::EntityTemplate* entity, std::string_view tag) {
  // An entity without common data has no tags, so the answer is false for a projectile.
  return Contains(GetTags(entity), tag);
}

float GetThreat(const config::EntityTemplate* entity) {
  const config::EntityCommonTemplate* common = GetCommon(entity);
  return common ? common->threat : 0;
}

float GetPhysicalRadius(const config::EntityTemplate* entity) {
  const config::EntityCommonTemplate* common = GetCommon(entity);
  // The default is 1 rather than 0, so code that compares distances or footprints gets a nonzero
  // size even for an entity without common data.
  return common ? common->physicalRadius : 1;
}

float GetProjectileTargetHeight(const config::EntityTemplate* entity) {
  const config::EntityCommonTemplate* common = GetCommon(entity);
  return common ? common->projectileTargetHeight : 1;
}

// Speed isn't part of the common data, so each kind is asked in turn. Buildings match none of the
// branches and get 0.
float GetSpeed(const config::EntityTemplate* entity) {
  if (const auto* troop = As<config::TroopTemplate>(entity)) {
    return troop->troopUpgradePath() ? troop->troopUpgradePath()->speed : 0;
  }
  if (const auto* projectile = As<config::ProjectileTemplate>(entity)) return projectile->speed;
  if (const auto* level = As<config::CombinerLevelTemplate>(entity)) {
    return level->combiner() ? level->combiner()->speed : 0;
  }
  return 0;
}

const config::FeedbackLayer* GetFeedbackLayer(const config::EntityTemplate* entity) {
  // Common data decides as soon as it exists, even if its layer is null. The projectile's own
  // layer is reached just because GetCommon has nothing for projectiles.
  if (const config::EntityCommonTemplate* common = GetCommon(entity)) {
    return common->feedbackLayer();
  }
  const auto* projectile = As<config::ProjectileTemplate>(entity);
  return projectile ? projectile->feedbackLayer() : nullptr;
}

std::string_view GetSoundKey(const config::EntityTemplate* entity) {
  // As with the layer, an empty key in the common data is returned as it is.
  if (const config::EntityCommonTemplate* common = GetCommon(entity)) return common->soundKey;
  const auto* projectile = As<config::ProjectileTemplate>(entity);
  return projectile ? std::string_view(projectile->soundKey) : std::string_view();
}

const config::FloatRange* GetBaseDmgStat(const config::EntityTemplate* entity) {
  if (const auto* troop = As<config::TroopTemplate>(entity)) {
    // The upgrade path keeps ownership of the range; callers get a plain pointer that they must
    // not delete. It is null if the path sets none, and also for combiners and projectiles.
    return troop->troopUpgradePath() ? troop->troopUpgradePath()->baseDamageStat.get() : nullptr;
  }
  if (const auto* building = As<config::BuildingTemplate>(entity)) {
    const config::BuildingUpgradePath* line = building->buildingUpgradePath();
    return line ? line->baseDamageStat.get() : nullptr;
  }
  return nullptr;
}

// Troops share these through their upgrade path and combiners through their identity, while
// buildings and projectiles hold them in the template itself. Null means that the entity has no
// combat data, which the accessors below turn into 0 or an empty list.
const config::EntityCombatAbilitiesTemplate* GetCombatAbilities(
    const config::EntityTemplate* entity) {
  if (const auto* troop = As<config::TroopTemplate>(entity)) {
    return troop->troopUpgradePath() ? troop->troopUpgradePath()->combatAbilities() : nullptr;
  }
  if (const auto* building = As<config::BuildingTemplate>(entity)) {
    return building->combatAbilities();  // unlike a troop's, they may change with the level
  }
  if (const auto* projectile = As<config::ProjectileTemplate>(entity)) {
    return projectile->combatAbilities();
  }
  if (const auto* level = As<config::CombinerLevelTemplate>(entity)) {
    return level->combiner() ? level->combiner()->combatAbilities() : nullptr;
  }
  return nullptr;
}

float GetDodgeChance(const config::EntityTemplate* entity) {
  const config::EntityCombatAbilitiesTemplate* combat = GetCombatAbilities(entity);
  return combat ? combat->dodgeChance : 0;
}

AbilityList GetAbilities(const config::EntityTemplate* entity) {
  const config::EntityCombatAbilitiesTemplate* combat = GetCombatAbilities(entity);
  // An entity without combat data and one with no abilities look the same to the caller: both give
  // an empty list.
  return combat ? AbilityList(combat->abilities()) : AbilityList();
}

AbilityList GetAbilitiesOnDestroy(const config::EntityTemplate* entity) {
  const config::EntityCombatAbilitiesTemplate* combat = GetCombatAbilities(entity);
  return combat ? AbilityList(combat->abilitiesOnDestroy()) : AbilityList();
}

AbilityList GetAbilitiesProjectileWithinProximity(const config::EntityTemplate* entity) {
  const config::EntityCombatAbilitiesTemplate* combat = GetCombatAbilities(entity);
  return combat ? AbilityList(combat->abilitiesProjectileWithinProximity()) : AbilityList();
}

EffectList GetPassiveEffects(const config::EntityTemplate* entity) {
  const config::EntityCombatAbilitiesTemplate* combat = GetCombatAbilities(entity);
  return combat ? EffectList(combat->passiveEffects()) : EffectList();
}

// The name has to match exactly. For anything but a building the answer is null, which sends the
// overloads below to the entity's ordinary lists, as does an unknown name.
const config::EntityVariantTemplate* GetVariant(const config::EntityTemplate* entity,
                                                std::string_view variantName) {
  const auto* building = As<config::BuildingTemplate>(entity);
  if (!building) return nullptr;
  return Find(building->variants, [&](const config::EntityVariantTemplate& variant) {
    return variant.name == variantName;
  });
}

AbilityList GetAbilities(const config::EntityTemplate* entity, std::string_view variantName) {
  const config::EntityVariantTemplate* variant = GetVariant(entity, variantName);
  // A variant replaces the building's abilities rather than adding to them. If the building has
  // two and the variant lists none, the result is empty, not the building's two.
  return variant ? AbilityList(variant->abilities()) : GetAbilities(entity);
}

AbilityList GetAbilitiesOnDestroy(const config::EntityTemplate* entity,
                                  std::string_view variantName) {
  const config::EntityVariantTemplate* variant = GetVariant(entity, variantName);
  // Decided by whether the variant exists, not by what it fills in: one that lists just ordinary
  // abilities leaves the building with nothing to trigger on its destruction.
  return variant ? AbilityList(variant->abilitiesOnDestroy()) : GetAbilitiesOnDestroy(entity);
}

AbilityList GetAbilitiesProjectileWithinProximity(const config::EntityTemplate* entity,
                                                  std::string_view variantName) {
  const config::EntityVariantTemplate* variant = GetVariant(entity, variantName);
  return variant ? AbilityList(variant->abilitiesProjectileWithinProximity())
                 : GetAbilitiesProjectileWithinProximity(entity);
}

EffectList GetPassiveEffects(const config::EntityTemplate* entity, std::string_view variantName) {
  const config::EntityVariantTemplate* variant = GetVariant(entity, variantName);
  // The same replacement holds for passive effects, so a variant has to repeat those of the
  // building that it is meant to keep.
  return variant ? EffectList(variant->passiveEffects()) : GetPassiveEffects(entity);
}

}  // namespace vorn
