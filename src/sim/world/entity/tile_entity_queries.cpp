// What combat, scripts and views ask of an entity.
#include <cctype>
#include <charconv>

#include "config/entities/building_tags.h"
#include "config/entities/buildings.h"
#include "config/entities/troops.h"
#include "config/operations/config_values.h"
#include "config/operations/entity_levels.h"
#include "foundation/collections/lists.h"
#include "records/config/combat.h"
#include "records/config/meta.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/host/world_host.h"
#include "sim/movement/entity_navigation.h"
#include "sim/movement/units/entity_entrance.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/entity_power_core.h"
#include "sim/world/buildings/entity_selectable.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/world_determinism.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

// The first seven hexadecimal digits of a player's id, as a number.
uint32_t NumberIn(std::string_view clide) {
  std::string digits;
  for (const char character : clide) {
    // Other characters are skipped, not treated as an end: "OFFLINE" yields the digits FFE, which
    // is 4094. Seven digits give at most 268435455, so the number always fits.
    if (digits.size() < 7 && std::isxdigit(static_cast<unsigned char>(character))) {
      digits += character;
    }
  }
  uint32_t number = 0;
  // Without any digit the parse fails and the number stays 0.
  std::from_chars(digits.data(), digits.data() + digits.size(), number, 16);
  return number;
}

}  // namespace

bool TileEntity::IsWallSlave() const {
  // Reads asBuilding_ without a check, so isWall_ must be true only for building templates.
  return isWall_ && asBuilding_->id == Constants::WALL_SLAVE_ID;
}

bool TileEntity::IsDefence() const {
  return asBuilding_ && !isWall_ && asBuilding_->defensiveValue > 0;
}

const config::EntityVariantTemplate* TileEntity::Variant() const {
  return GetVariant(&template_, variantName_);
}

bool TileEntity::Targetable() const {
  // The retain count starts at 1, so a single release brings the targetable health to 0 and hides
  // the entity. Without a navigation the first two conditions decide.
  return !isRemoved_ && status_->TargetableHealth() > 0 &&
         (!navigation_ || navigation_->IsTargetable());
}

TileEntity* TileEntity::TargetEntity() const {
  return navigation_ ? navigation_->TargetEntity() : nullptr;
}

bool TileEntity::IsEntering() const {
  return entrance_ && entrance_->IsEntering();
}

float TileEntity::GetDistanceFromCastle() const {
  // The castle is looked up only while nothing is stored. The early return thus serves two cases:
  // the stored distance, or -1 when there is no castle, in which case the next call searches
  // again.
  const TileEntity* castle = distFromCastle_ == -1 ? world_.Entities().FindCastle() : nullptr;
  if (!castle) return distFromCastle_;
  const float distance = Distance(castle->center_, center_);
  if (!world_.Determinism().Paused()) distFromCastle_ = distance;  // a preview settles nothing
  return distance;
}

bool TileEntity::Matches(const config::BuildingSelector* selector) const {
  // Stands before the null check, so even a null selector refuses what is no building, is removed
  // or is a placeholder.
  if (!building_ || isRemoved_ || (selectable_ && selectable_->placeholder)) return false;
  if (!selector) return true;
  if (selector->upgradePath() && selector->upgradePath_id != asBuilding_->buildingUpgradePath_id) {
    return false;
  }
  // Both ends of the range count: 3 to 5 accepts levels 3 and 5. The tag is compared with the
  // template's own tags, so one that an effect added doesn't match here.
  const int32_t level = building_->EffectiveLevel();
  const config::IntRange* levels = selector->levelRange.get();
  return MatchesBooleanOrDontCare(building_->WorkInProgress(), selector->underConstruction) &&
         MatchesBooleanOrDontCare(building_->CanFinishWork(), selector->readyToFinish) &&
         (!levels || (levels->min <= level && level <= levels->max)) &&
         (selector->tag.empty() || vorn::HasTag(&template_, selector->tag));
}

bool TileEntity::Matches(const config::EntitySelector* selector) const {
  if (!selector) return true;
  // The first criterion that is filled in decides alone: with an entityId, the templateId and
  // building are not looked at. A selector with none of them matches nothing. Only the building
  // branch refuses removed entities.
  if (!selector->entityId.empty()) return selector->entityId == std::to_string(id_);
  if (!selector->templateId.empty()) return selector->templateId == GetId(&template_);
  return selector->building && Matches(selector->building.get());
}

// ---- Tags ----

bool TileEntity::HasAnyTag(std::span<const std::string> tags) const {
  return HasAnyTag(world_.Tags().OfList(tags));
}

void TileEntity::AddEffectAddedTag(std::string_view tag) {
  addedTags_.push_back(tag);
  UpdateEffectiveTags();
}

void TileEntity::RemoveEffectAddedTag(std::string_view tag) {
  RemoveFirst(addedTags_, tag);
  UpdateEffectiveTags();
}

void TileEntity::AddEffectRemovedTag(std::string_view tag) {
  removedTags_.push_back(tag);
  UpdateEffectiveTags();
}

void TileEntity::RemoveEffectRemovedTag(std::string_view tag) {
  RemoveFirst(removedTags_, tag);
  UpdateEffectiveTags();
}

// No effect takes away a tag of the template. Recorded battles rely on that.
void TileEntity::UpdateEffectiveTags() {
  // Built anew each time, because a TagSet can gain bits but not lose them. The assignment copies
  // the table's set, so the additions below don't reach other entities with the same list.
  tags_ = world_.Tags().OfList(GetTags(&template_));
  world_.CheckDeadline();
  for (const std::string_view tag : addedTags_) {
    world_.CheckDeadline();
    // A removal beats an addition whichever came first. With the template's {wall}, added
    // {burning} and removed {wall, burning}, the result is {wall}.
    if (!Contains(removedTags_, tag)) tags_ |= world_.Tags().Of(tag);
  }
}

// ---- How it fights ----

const config::EntityCombatAbilitiesTemplate* TileEntity::GetEntityCombatAbilitiesTemplateOverride()
    const {
  return powerCore_ ? powerCore_->GetCombatAbilitiesOverride() : nullptr;
}

AbilityList TileEntity::GetAbilities() const {
  // The core's override replaces the whole list; nothing of the variant or template is mixed in.
  // The two getters below do likewise.
  if (const auto* core = GetEntityCombatAbilitiesTemplateOverride()) return core->abilities();
  return vorn::GetAbilities(&template_, variantName_);
}

AbilityList TileEntity::GetAbilitiesOnDestroy() const {
  if (const auto* core = GetEntityCombatAbilitiesTemplateOverride()) {
    return core->abilitiesOnDestroy();
  }
  return vorn::GetAbilitiesOnDestroy(&template_, variantName_);
}

AbilityList TileEntity::GetAbilitiesProjectileWithinProximity() const {
  if (const auto* core = GetEntityCombatAbilitiesTemplateOverride()) {
    return core->abilitiesProjectileWithinProximity();
  }
  return vorn::GetAbilitiesProjectileWithinProximity(&template_, variantName_);
}

EffectList TileEntity::GetPowerCorePassiveEffects() const {
  return powerCore_ ? powerCore_->GetPassiveEffects() : EffectList();
}

SmallVector<const config::EffectTemplate*, 8> TileEntity::GetPassiveEffects() const {
  const auto* core = GetEntityCombatAbilitiesTemplateOverride();
  SmallVector<const config::EffectTemplate*, 8> effects(
      core ? core->passiveEffects() : vorn::GetPassiveEffects(&template_, variantName_));
  // The override above takes the place of the template's effects, whereas these come on top
  // whether or not the core has an override.
  effects.append(GetPowerCorePassiveEffects());

  const config::LeagueLevelConfig* league = world_.Rules().league;
  if (league && !HasTag(BuildingTags::Outpost)) {
    for (const config::LeagueEffects& bonus : league->additionalEffects) {
      // A bonus with an empty list of flags reaches nobody, since an empty list gives a set
      // without bits.
      if (HasAnyTag(bonus.targetableFlags)) effects.append(bonus.additionalPassiveEffects());
    }
  }
  return effects;
}

const config::CastModifier* TileEntity::CastingModifier() const {
  // Built on first demand and kept until the core changes. One that was set wins, as the field is
  // then not null; setting null brings the core's back. Each build makes a new object, so a
  // pointer given out earlier keeps its numbers.
  if (!castingModifier_ && powerCore_) {
    auto& modifier = world_.New<config::CastModifier>();
    modifier.damageMultiplier = powerCore_->AbilityDamageMultiplier();
    modifier.effectTimeMultiplier = powerCore_->AbilityDurationMultiplier();
    castingModifier_ = &modifier;
  }
  return castingModifier_;
}

float TileEntity::GetDodgeChance() const {
  const auto* core = GetEntityCombatAbilitiesTemplateOverride();
  // An override's chance counts even when it is 0; the template's is then not asked.
  return core ? core->dodgeChance : vorn::GetDodgeChance(&template_);
}

bool TileEntity::TryDodge() const {
  return world_.Random("TileEntity::TryDodge").Chance(GetDodgeChance());
}

bool TileEntity::CanAvoidKnockback() {
  const config::TroopClass* troopClass = GetTroopClass(asTroop_);
  // What has no troop class never avoids a knockback. A refusal during the cooldown doesn't
  // prolong it.
  if (!troopClass || !troopClass->canAvoidKnockback || knockbackCooldown_ > 0) return false;
  // Tick counts this down in the entity's own time: 2 seconds last 1 second at a tickRate of 2.
  // Until then IsIdle() is false, so the entity keeps being ticked.
  knockbackCooldown_ = troopClass->avoidKnockbackCooldown;
  return true;
}

// ---- For views ----

float TileEntity::GetViewTimeSinceFrame() const {
  // At a tickRate of 0.5, 0.02 seconds after the tick count as 0.01, in step with how Tick scales
  // its own.
  return (world_.Host().appTime() - world_.AppTimeAtTick()) * tickRate;
}

Vector3 TileEntity::ProjectedViewPosition() const {
  // While a component has paused the entity, the view shows the plain centre instead of the
  // navigation's projection.
  return navigation_ && pausedForComponents_.empty() ? navigation_->GetProjectedViewPosition()
                                                     : ViewPosition();
}

Quaternion TileEntity::ProjectedViewOrientation() const {
  return navigation_ ? navigation_->GetProjectedViewOrientation() : Quaternion();
}

bool TileEntity::CanCameraFollow() const {
  return !isRemoved_ && !status_->Dead();
}

int32_t TileEntity::GetSingleDeterministicRandomNumberForView() const {
  const std::string& clide = owner_.PlayerInfo().clide;
  // Added as unsigned, so a negative id wraps round instead of overflowing: id -1 with "OFFLINE"
  // gives 4093.
  const uint32_t seed = static_cast<uint32_t>(id_) + NumberIn(clide.empty() ? "OFFLINE" : clide);
  // A fresh generator from the same seed gives the same number on every call, and leaves the
  // world's own random numbers untouched.
  return QVRandom(static_cast<int32_t>(seed)).Range(0, 50000);
}

}  // namespace vorn
