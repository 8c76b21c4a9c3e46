/*
 * Keeps an entity's target, its straight walk and its speed. A search scores candidates for one
 * ability after another, and SetFoundTarget stores the winner together with the ability that found
 * it. SetTravelTarget sets a goal, each ApplyNavigation takes one step towards it, and arrival
 * ends the travelling. The view functions foretell the same step for the time since the last tick
 * without changing the entity.
 */
#include "sim/movement/entity_navigation.h"

#include "config/entities/building_tags.h"
#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "foundation/time/world_time.h"
#include "records/config/combat.h"
#include "records/config/entity.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/movement/target_ranking.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"

namespace vorn {
namespace {

std::string_view IdOf(const config::AbilityTemplate* ability) {
  return ability ? std::string_view(ability->id) : "NONE";
}

}  // namespace

void EntityNavigation::OnRemoved() {
  onReceivedAttack_.Reset();
}

void EntityNavigation::AnnounceWhenAttackedByTroop() {
  onReceivedAttack_ = Status().receivedAttack.Subscribe(
      [this](EntityStatus&, AttackData& attack) { OnReceivedAttack(attack); });
}

// ---- The target ----

void EntityNavigation::SetTargetEntity(TileEntity* value, bool soft, bool highPriority) {
  // Setting the same target again keeps its priority and its ability as they were.
  if (value == targetEntity_) return;
  if (soft && highPrioTarget_ &&
      Abilities().CanCastToTarget(targetEntity_, Abilities().PrimaryAbility())) {
    return;
  }
  targetEntity_ = value;
  highPrioTarget_ = highPriority;
  // The ability belonged to the old target. SetFoundTarget fills it in again after this call.
  targetingAbility_ = nullptr;
}

float EntityNavigation::GetRadiusOfEntityAndTarget() const {
  const float own = Position().PhysicalRadius();
  return targetEntity_ ? own + targetEntity_->Position().PhysicalRadius() : own;
}

bool EntityNavigation::IsEngagedInTroopOnTroop() const {
  if (!Entity().TemplateAsTroop() || !targetEntity_ || !targetEntity_->TemplateAsTroop()) {
    return false;
  }
  // Two troops of one owner never count as fighting each other.
  if (&targetEntity_->Owner() == &Owner()) return false;
  // With the feature on, a troop that is still travelling is not engaged yet.
  return !(World().IsFeatureEnabled(ClientFeatureType::NewStunDuringTroopOnTroop) && Travelling());
}

FoundTarget EntityNavigation::FindTarget(const config::AbilityTemplate* preferAbility) {
  if (!preferAbility) preferAbility = Abilities().GetBestAbilityToUseRightNow();
  TileEntity* target = FindTargetForAbility(preferAbility);
  // With the feature on, a target that is too close counts as not found, which lets the other
  // abilities search.
  if (target && Abilities().IsTargetTooClose(target, preferAbility, true) &&
      World().IsFeatureEnabled(ClientFeatureType::ChangeTargetIfTooClose)) {
    target = nullptr;
  }

  const config::AbilityTemplate* lastTried = preferAbility;
  if (!target) {
    // The others are tried in the entity's own order, and the first that finds something ends the
    // search.
    for (const config::AbilityTemplate* ability : Entity().GetAbilities()) {
      if (ability == preferAbility) continue;
      lastTried = ability;
      target = FindTargetForAbility(ability);
      if (target) break;
    }
  }
  World().Trace(*this, "EntityNavigation.FindTarget using ability", IdOf(lastTried),
                "(preferAbility", IdOf(preferAbility), ") target", target);
  // When nothing was found, the preferred ability is returned, not the last one tried.
  return {target, target ? lastTried : preferAbility};
}

void EntityNavigation::FindAndSetTargetNav(const config::AbilityTemplate* preferAbility,
                                           bool /*force*/) {
  SetFoundTarget(FindTarget(preferAbility));
}

void EntityNavigation::SetFoundTarget(FoundTarget found) {
  // This must come first, since a change of target clears the ability. An empty find clears the
  // target too.
  SetTargetEntity(found.entity);
  targetingAbility_ = found.ability;
}

TileEntity* EntityNavigation::FindTargetForAbility(const config::AbilityTemplate* ability,
                                                   const TargetSearch& search) {
  if (!ability) return nullptr;
  const TargetRanking ranking(*this, *ability, search);
  return ranking.Best([&](const TileEntity& candidate, float threat) {
    // The lowest score wins: squared distance less a quarter of the threat. A candidate 5 tiles
    // away with a threat of 20 scores 25 - 5 = 20, and so beats one without threat at the same
    // distance.
    float score = SqrMagnitude(ranking.Origin() - candidate.CenterPosition()) + threat * -0.25f;
    if (ranking.IsBeyondRange(score)) return TargetRanking::kOutOfTheQuestion;
    score = ranking.WithFavour(candidate, score);
    // The root of a negative score is NaN, which never wins. Recorded battles rely on that.
    return ranking.FavoursDamaged() ? std::sqrt(score) - ranking.DamageBonus(candidate) : score;
  });
}

TileEntity* EntityNavigation::PredictTargetForUi() {
  return FindTarget(nullptr).entity;
}

std::span<const std::string> EntityNavigation::PrimaryPreferences() const {
  // An override counts even when its list is empty; then there are no preferences at all.
  if (overridePreferences_) return *overridePreferences_;
  if (const auto* ability = Abilities().PrimaryAbility()) return ability->preferences;
  return {};
}

void EntityNavigation::SetOverridePreferences(const std::vector<std::string>* preferences) {
  // Only the pointer is kept, so the list must live until it is replaced or set to null.
  overridePreferences_ = preferences;
  OnPreferenceOverrideChanged();
}

// ---- Travel ----

void EntityNavigation::SetTravelTarget(Vector3 position) {
  SetTravelling(true);
  targetPosition = position;
  Position().FacePosition(position);
  World().Trace(Entity(), "SetTravelTarget", position);
}

void EntityNavigation::StopTravelling() {
  SetTravelling(false);
  World().Trace(Entity(), "StopTravelling");
}

bool EntityNavigation::ReachedTargetPosition() const {
  // The tolerance follows the entity's size within limits: a radius of 0.05 gives 0.1, one of 2
  // gives 0.5.
  return Position().IsInRange(targetPosition, std::clamp(Position().PhysicalRadius(), 0.1f, 0.5f));
}

Vector3 EntityNavigation::StepTowardsTargetPosition(float deltaTime) const {
  // The step is cut to what is left of the way, so it cannot overshoot. At 2 tiles/s and 0.1 s it
  // is at most 0.2 tiles.
  return ClampMagnitude(targetPosition - CenterPosition(), Round(WalkSpeed() * deltaTime, 3));
}

void EntityNavigation::ApplyNavigation(float deltaTime) {
  if (!Travelling()) {
    // Otherwise the last step would go on being reported as speed.
    velocity = {};
    return;
  }
  velocity = StepTowardsTargetPosition(deltaTime);
  Position().Translate(velocity);
  // On arrival travelling ends at once, while `velocity` keeps this last step until the next call.
  SetTravelling(!ReachedTargetPosition());
}

// ---- Speed ----

float EntityNavigation::WalkSpeed() const {
  return GetSpeed(&Entity().Template()) * walkSpeedMultiplier_;
}

Vector3 EntityNavigation::VelocityAsUnitsPerSecond() const {
  // `velocity` is a step per tick, so it is scaled to a second here.
  return velocity * Constants::ONE_OVER_DELTA_TIME;
}

float EntityNavigation::CalculateSpeedInUnitsPerSecond() const {
  return Travelling() ? Magnitude(VelocityAsUnitsPerSecond()) : 0;
}

void EntityNavigation::ApplySpeedEffect(const config::SpeedEffect* effect) {
  // A factor of 0 is refused because RemoveSpeedEffect divides by it. A factor of 0.5 applied
  // twice still halves the speed only once.
  if (!effect || effect->walkSpeedMulti == 0 || Contains(appliedSpeedEffects_, effect)) return;
  appliedSpeedEffects_.push_back(effect);
  walkSpeedMultiplier_ *= effect->walkSpeedMulti;
}

void EntityNavigation::RemoveSpeedEffect(const config::SpeedEffect* effect) {
  // Divided rather than worked out anew from the rest, which would round differently.
  if (RemoveFirst(appliedSpeedEffects_, effect)) walkSpeedMultiplier_ /= effect->walkSpeedMulti;
}

// ---- For views ----

Vector3 EntityNavigation::GetProjectedViewPosition() const {
  return GetProjectedViewPosInternal(Entity().GetViewTimeSinceFrame());
}

Quaternion EntityNavigation::GetProjectedViewOrientation() const {
  return GetProjectedViewOrientationInternal(Entity().GetViewTimeSinceFrame());
}

Vector3 EntityNavigation::GetProjectedViewPosInternal(float deltaTime) const {
  // An entity that stands or is busy is shown where it is, as no step is to be expected.
  if (!Travelling() || Status().Busy()) return Entity().ViewPosition();
  // Foretells the part of the next step that fits into the time since the tick.
  return SwapYZ(CenterPosition() + StepTowardsTargetPosition(deltaTime));
}

Quaternion EntityNavigation::GetProjectedViewOrientationInternal(float deltaTime) const {
  const Vector3 facing = SwapYZ(Position().Facing());
  const Vector3 lastFacing = SwapYZ(Position().LastFacing());
  const float tickTime = World().TickDeltaTime();
  // Without two directions there is nothing to turn between, and a tick time of 0 would divide by
  // zero.
  if (NearlyEqual(facing, {}) || NearlyEqual(lastFacing, {}) || tickTime == 0) {
    return LookRotation(facing);
  }
  // Turns from the last facing to the present one in the course of a tick: 0.05 s into a tick of
  // 0.1 s it is halfway.
  return Slerp(LookRotation(lastFacing), LookRotation(facing), deltaTime / tickTime);
}

bool AbilityWantsToTargetWalls(const config::AbilityTemplate* ability) {
  return ability && Contains(ability->targetableFlags, BuildingTags::Wall);
}

float GetThreatFromTileEntity(const TileEntity& potentialTarget, bool wallsAreAThreat) {
  // A wall's threat is then read from its template; without common data there, the status decides
  // as for the rest.
  if (wallsAreAThreat && potentialTarget.IsWall()) {
    if (const auto* common = GetCommon(&potentialTarget.Template())) return common->threat;
  }
  return potentialTarget.Status().threat;
}

}  // namespace vorn
