/*
 * Gives a building its target. A tick passes a row of cheap checks before it may search: not busy,
 * enemies present, delay over, no target in range, and a search left in the budget that the tile
 * map keeps. The search scores what is in range, and the lowest score wins.
 */
#include "sim/movement/units/entity_nav_building_defence.h"

#include <limits>

#include "records/config/combat.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/space/tile_map.h"
#include "sim/world/world_entity_owners.h"

namespace vorn {

void EntityNavBuildingDefence::SetParent(TileEntity& parent) {
  EntityNavigation::SetParent(parent);
  if (World().Setup().IsPeaceful()) {
    // Nothing here takes this lock away again, and with ticking off no target is looked for.
    Status().AddBusyLocker(*this);
    SetTicking(false);
  }
}

void EntityNavBuildingDefence::Tick(float deltaTime) {
  const config::AbilityTemplate* ability = Abilities().PrimaryAbility();
  if (Status().Busy() || !ability) return;
  // The returns above and here come before the countdown, so the delay stands still meanwhile.
  if (World().Owners().GetEnemyEntitiesCount(Entity().AssumedOwner()) == 0) return;

  delayLeft_ -= deltaTime;
  // The delay goes on falling while a target is held, so once that is lost, a search can follow
  // without a new wait.
  if (delayLeft_ > 0 || HasTargetInRange(*ability) || !Tiles().HasCycleToSearchEntity()) return;
  // Drawn anew for each search, even one that finds nothing, which spreads the searches of many
  // buildings over time.
  delayLeft_ = World().Random("EntityNavBuildingDefence::Tick").Range(0.25f, 1.0f);
  // Finding nothing also clears a target that has gone out of range.
  SetTargetEntity(FindBestInRange(*ability));
  Tiles().SearchedEntity();
}

bool EntityNavBuildingDefence::HasTargetInRange(const config::AbilityTemplate& ability) const {
  return HasTargetableTarget() &&
         Abilities().IsTargetInRangeForAbility(TargetEntity(), &ability, true);
}

TileEntity* EntityNavBuildingDefence::FindBestInRange(
    const config::AbilityTemplate& ability) const {
  constexpr float kFavour = 100;  // [tiles] nearer, for what it prefers

  const TargetFilter filter(Entity(), &ability);
  const auto preferredTags = PrimaryPreferences();
  const TagSet preferred = preferredTags.empty() ? TagSet() : World().Tags().OfList(preferredTags);
  const SearchRange range{.min = ability.range ? ability.range->min : 0,
                          .max = Abilities().GetMaxRange(ability.range.get()),
                          .usePhysicalRadius = true,
                          .additionalPhysicalRadius = Position().PhysicalRadius(),
                          .except = filter.RefusedOwner()};

  TileEntity* best = nullptr;
  float bestScore = std::numeric_limits<float>::max();
  Tiles().ForEachEntityInRange(CenterPosition(), range, [&](TileEntity& candidate, float distance) {
    const float threat = candidate.Status().threat;
    if (threat == 0 || !filter.Accepts(candidate)) return true;
    // Lower is better: threat 8 at 6 tiles scores 4 and beats threat 1 at 5 tiles, which scores
    // 4.75. With a preferred tag, threat 4 at 12 tiles scores -89 and beats both. On a tie the one
    // visited first stays.
    float score = distance + threat * -0.25f;
    if (candidate.HasAnyTag(preferred)) score -= kFavour;
    if (score < bestScore) {
      bestScore = score;
      best = &candidate;
    }
    return true;
  });
  return best;
}

}  // namespace vorn
