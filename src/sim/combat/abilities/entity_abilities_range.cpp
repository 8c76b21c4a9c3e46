// What an entity's abilities can reach and see.
#include <algorithm>

#include "records/config/combat.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/space/path_blocking.h"

namespace vorn {
namespace {

// An ability that is this far from ready has no say in how close a path leads.
constexpr float kLongCooldownSeconds = 10;

// Both bounds belong to the range: with min 2 and max 5, distances 2 and 5 are in range, 1.9 is
// too close and 5.1 too far. The maximum is tested first, and a minimum of zero or less makes
// nothing too close.
RangeDetails Classify(float distance, float min, float max) {
  if (max < distance) return RangeDetails::TooFarAway;
  return min > 0 && distance < min ? RangeDetails::TooClose : RangeDetails::InRange;
}

RangeDetails InRangeIf(bool inRange) {
  return inRange ? RangeDetails::InRange : RangeDetails::TooFarAway;
}

}  // namespace

// Takes the larger of the two fields, so min 6 and max 4 with a multiplier of 1.5 reach 9. The
// multiplier scales this result alone; the range checks below pass the minimum on unscaled.
float EntityAbilities::GetMaxRange(const config::FloatRange* range) const {
  return range ? std::max(range->min, range->max) * rangeMultiplier : 0;
}

float EntityAbilities::PrimaryRange() const {
  return primaryAbility_ ? GetMaxRange(primaryAbility_->range.get()) : 0;
}

float EntityAbilities::GetPathfindingRange() const {
  float range = 0;
  // The list order decides: the first ability with less than ten seconds to wait gives the range,
  // even if that is 0 for want of a range record. With cooldowns of 12, 3 and 0 it is the second.
  // If all wait longer, the last one's range stays; without abilities it is 0.
  for (const AbilityState* state : ownStates_) {
    range = GetMaxRange(state->Ability().range.get());
    if (state->CooldownLeft() < kLongCooldownSeconds) break;
  }
  return range;
}

RangeDetails EntityAbilities::IsTargetInRangeForAbility(const TileEntity* target,
                                                        const Ability* ability,
                                                        RangeDetails byDefault,
                                                        float overrideMaxRange) {
  // This default skips the line of sight check below and leaves `targetOffset_` as it was.
  if (!ability || !ability->range) return byDefault;
  const config::FloatRange& range = *ability->range;
  RangeDetails details = byDefault;
  if (target && World().IsFeatureEnabled(ClientFeatureType::UnifiedRangeCheck)) {
    details =
        IsTargetInRangeForAbility(target->CenterPosition(), target->Position().PhysicalRadius(),
                                  ability, byDefault, overrideMaxRange);
  } else if (target && range.max > 0) {  // by the older rule an override alone makes no range
    // An override can extend the reach but not shorten it: a scaled maximum of 4 with an override
    // of 6 reaches 6, with an override of 3 still 4.
    details = Classify(Position().GetDistanceFromOuterToOuter(*target), range.min,
                       std::max(GetMaxRange(&range), overrideMaxRange));
  }
  // Sight is tested last, and just for a target in range, so `targetOffset_` is renewed only then.
  // A blocked view is reported as TooFarAway.
  if (details != RangeDetails::InRange || !ability->requiresLineOfSight) return details;
  return InRangeIf(HasLineOfSight(target, targetOffset_));
}

RangeDetails EntityAbilities::IsTargetInRangeForAbility(Vector3 position, float radius,
                                                        const Ability* ability,
                                                        RangeDetails byDefault,
                                                        float overrideMaxRange) const {
  if (!ability || !ability->range) return byDefault;
  const float max = std::max(GetMaxRange(ability->range.get()), overrideMaxRange);
  // An override alone does count here: a range of 0 with an override of 3 is checked against 3.
  if (!(max > 0)) return byDefault;
  return Classify(Position().GetDistanceFromOuterToOuter(position, radius), ability->range->min,
                  max);
}

bool EntityAbilities::IsTargetInRangeForAbility(const TileEntity* target, const Ability* ability,
                                                bool byDefault, float overrideMaxRange) {
  return IsTargetInRangeForAbility(target, ability, InRangeIf(byDefault), overrideMaxRange) ==
         RangeDetails::InRange;
}

bool EntityAbilities::IsTargetInRangeForAbility(Vector3 position, float radius,
                                                const Ability* ability, bool byDefault,
                                                float overrideMaxRange) const {
  return IsTargetInRangeForAbility(position, radius, ability, InRangeIf(byDefault),
                                   overrideMaxRange) == RangeDetails::InRange;
}

// The default becomes InRange or TooFarAway, so it can't make this true; that takes a measured
// distance below a positive minimum.
bool EntityAbilities::IsTargetTooClose(const TileEntity* target, const Ability* ability,
                                       bool byDefault, float overrideMaxRange) {
  return IsTargetInRangeForAbility(target, ability, InRangeIf(byDefault), overrideMaxRange) ==
         RangeDetails::TooClose;
}

bool EntityAbilities::RequiresLineOfSight() const {
  const Ability* best = GetBestAbilityToUseRightNow();
  return best && best->requiresLineOfSight;
}

bool EntityAbilities::HasLineOfSight(const TileEntity* target, Vector3& offset) const {
  const auto sees = [&](Vector3 point) {
    return !IsPathBlocked(CenterPosition(), point, World(), target);
  };
  // Cleared first, so that no offset from an earlier target survives when the centre is visible or
  // nothing is.
  offset = {};
  if (!target || sees(target->CenterPosition())) return true;
  if (!target->TemplateAsBuilding()) return false;

  const EntityPosition& building = target->Position();
  const float radius = GetPhysicalRadius(&target->Template());
  // Turns a tile index into a distance from the building's middle, held within the physical
  // radius. For a size of 4, tile 0 gives -2 and tile 3 gives 1; with a radius of 1.5 the first
  // becomes -1.5.
  const auto fromMiddle = [&](int32_t tile, int32_t size) {
    const float distance = static_cast<float>(tile) - static_cast<float>(size) * 0.5f;
    return std::max(-radius, std::min(distance, radius));
  };
  for (int32_t x = 0; x < building.TileWidth(); ++x) {
    for (int32_t y = 0; y < building.TileHeight(); ++y) {
      // Goes down each column from the top left, and the first visible point wins, not the
      // nearest.
      if (!sees(building.TopLeft() + TilePosition{x, y}.ToVector3())) continue;
      offset = {fromMiddle(x, building.TileWidth()), fromMiddle(y, building.TileHeight()), 0};
      return true;
    }
  }
  return false;
}

}  // namespace vorn
