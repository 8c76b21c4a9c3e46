/*
 * Builds the navigation that fits a technique's kind and gives all of them their common tools for
 * finding a target, checking it and casting. A subclass searches with SearchAround and
 * FindAndSetSpecialTarget, asks CanCastAtTarget and IsTargetInRange, and then casts. Every cast
 * made through CastAtTarget gets its data from CreateCastData, and its outcome comes back through
 * OnCastComplete or OnCastCancelled, by which the subclasses move on to their next stage.
 */
#include "sim/movement/techniques/technique_navigation.h"

#include "config/entities/techniques.h"
#include "records/config/combat.h"
#include "sim/combat/abilities/cast_data.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/movement/techniques/entity_fighter_jet_navigation.h"
#include "sim/movement/techniques/entity_gunner_navigation.h"
#include "sim/movement/techniques/entity_healer_navigation.h"
#include "sim/movement/techniques/entity_scout_navigation.h"
#include "sim/movement/techniques/entity_spawner_navigation.h"
#include "sim/movement/techniques/entity_technique_mode_navigation.h"
#include "sim/movement/techniques/entity_warrior_navigation.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"

namespace vorn {
namespace {

// The first kind that matches wins, and the navigation is made as a component of the entity. A new
// kind of technique needs a branch here, or it ends at the null pointer below.
TechniqueNavigation* MakeOfKind(TileEntity& entity, const config::TechniqueTemplate* technique) {
  if (const auto* air = veskel::As<config::TechniqueAir>(technique)) {
    return &entity.MakeComponent<EntityFighterJetNavigation>(entity, *air);
  }
  if (const auto* scout = veskel::As<config::TechniqueScout>(technique)) {
    return &entity.MakeComponent<EntityScoutNavigation>(entity, *scout);
  }
  if (const auto* gunner = veskel::As<config::TechniqueGunner>(technique)) {
    return &entity.MakeComponent<EntityGunnerNavigation>(entity, *gunner);
  }
  if (const auto* warrior = veskel::As<config::TechniqueWarrior>(technique)) {
    return &entity.MakeComponent<EntityWarriorNavigation>(*warrior);
  }
  if (const auto* spawner = veskel::As<config::TechniqueSpawner>(technique)) {
    return &entity.MakeComponent<EntitySpawnerNavigation>(*spawner);
  }
  if (const auto* healer = veskel::As<config::TechniqueHealer>(technique)) {
    return &entity.MakeComponent<EntityHealerNavigation>(*healer);
  }
  if (const auto* mode = veskel::As<config::TechniqueMode>(technique)) {
    return &entity.MakeComponent<EntityTechniqueModeNavigation>(entity, *mode);
  }
  return nullptr;
}

}  // namespace

TechniqueNavigation* TechniqueNavigation::Create(TileEntity& entity,
                                                 const config::TechniqueTemplate& technique,
                                                 int32_t techniqueLevel) {
  TechniqueNavigation* navigation = MakeOfKind(entity, &technique);
  // Set only after construction, so a subclass's constructor can't rely on the level. It is needed
  // for the modifiers of each cast. The caller gets null for a kind without a navigation.
  if (navigation) navigation->techniqueLevel_ = techniqueLevel;
  return navigation;
}

TechniqueNavigation::TechniqueNavigation(const config::TechniqueTemplate& technique)
    : technique_(technique), ability_(technique.abilityToCast()) {}

std::optional<Vector3> TechniqueNavigation::GetTechniqueTarget() const {
  if (!TargetEntity()) return std::nullopt;
  return TargetEntity()->CenterPosition();
}

bool TechniqueNavigation::IsDefender() const {
  // Compares identity: the owner has to be the very object that the world names as its defensive
  // one.
  return &Owner() == World().DefensiveOwner();
}

bool TechniqueNavigation::Busy() const {
  return Status().Busy();
}

// ---- The target ----

TargetSearch TechniqueNavigation::SearchAround(Vector3 point) const {
  // Walls count only if the ability wants them. Callers may still change the result before they
  // search with it.
  return {.deprioritiseSelf = true,
          .focusPosition = point,
          .wallsAreAThreat = AbilityWantsToTargetWalls(ability_)};
}

TileEntity* TechniqueNavigation::FindAndSetSpecialTarget(const TargetSearch& search) {
  // A search that finds nothing clears the former target as well, so callers have to check for
  // null afterwards.
  SetTargetEntity(FindTargetForAbility(ability_, search));
  return TargetEntity();
}

bool TechniqueNavigation::CanCastAtTarget() const {
  return Abilities().CanCastToTarget(TargetEntity(), ability_);
}

bool TechniqueNavigation::IsTargetInRange() const {
  return Abilities().IsTargetInRangeForAbility(TargetEntity(), ability_, true);
}

Vector3 TechniqueNavigation::PointBehindTarget() const {
  // From (0, 0), a target at (6, 0) with a radius of 1 gives (7, 0), the far edge of its body on
  // the line of approach. It needs a target.
  const Vector3 approach = TargetEntity()->CenterPosition() - CenterPosition();
  return CenterPosition() + approach +
         Normalized(approach) * TargetEntity()->Position().PhysicalRadius();
}

// ---- Casting ----

void TechniqueNavigation::Cast(CastData& castData) {
  // Without an ability neither callback runs, so nothing reports an end to a subclass that waits
  // for one.
  if (!ability_) return;
  // The callbacks hold this navigation and the cast data by reference, so both have to exist until
  // the cast has completed or been cancelled.
  Abilities().CastCustomAbility(
      *ability_, castData, [this, &castData] { OnCastComplete(castData); },
      [this] { OnCastCancelled(); });
}

void TechniqueNavigation::CastAtTarget(Vector3 offset) {
  // The offset is handed on separately and not added to the position, so the cast data keeps the
  // target's true centre.
  if (TargetEntity()) Cast(CreateCastData(TargetEntity()->CenterPosition(), offset));
}

CastData& TechniqueNavigation::CreateCastData(Vector3 position, Vector3 offset) const {
  CastData& castData = CastData::Create(Entity(), TargetEntity(), position, offset);
  // Brings the technique and its level into the cast, so data made in another way would lack their
  // modifiers.
  SetUpCastModifiers(castData.modifier, &technique_, techniqueLevel_);
  return castData;
}

}  // namespace vorn
