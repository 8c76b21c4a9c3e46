/*
 * Prices the ground for one troop's path searches and lets a search end early at a tile from which
 * the troop can attack. The constructor reads abilities, preferences and config into plain
 * factors, so that pricing a tile or barrier needs little arithmetic. While a search runs, GetCost
 * prices barriers, and TakeTargetAt may give the troop a new soft target as a side effect.
 * TroopPathSearch keeps one controls object between searches, so the random seed and the count of
 * retargets carry over; SetParams refreshes the pass and the range before each further search.
 */
#include "sim/movement/paths/troop_path_finder_controls.h"

#include <algorithm>
#include <limits>

#include "config/game_data.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/movement/entity_navigation.h"
#include "sim/movement/paths/path_finder.h"
#include "sim/movement/paths/path_shaping.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/space/tile_map.h"

namespace vorn {

TroopPathFinderControls::TroopPathFinderControls(TileEntity& troop, int32_t randSeed,
                                                 TroopPathParams params,
                                                 const config::AbilityTemplate* techniqueAbility)
    : troop_(troop),
      navigation_(troop.Navigation()),
      ability_(troop.Abilities().PrimaryAbility()),
      battle_(troop.World().Data().WorldConfig()),
      castable_(troop, ability_),
      params_(params),
      wideBerth_(troop.World().IsFeatureEnabled(ClientFeatureType::WiderBerthForBusyEntities)),
      randSeed_(static_cast<uint32_t>(randSeed)) {
  TileWorld& world = troop.World();
  if (techniqueAbility && world.IsFeatureEnabled(ClientFeatureType::PathingWithTechniqueMode)) {
    SetGoalRange(techniqueAbility->outerMaxRange);
    requiresLineOfSight_ = techniqueAbility->requiresLineOfSight;
  } else {
    SetGoalRange(troop.Abilities().GetPathfindingRange());
    requiresLineOfSight_ = troop.Abilities().RequiresLineOfSight();
  }

  // With no path point health there is nothing to divide by: the multiplier keeps its default of
  // 0.01 and the random factors stay 0, which makes GetOpenTileCost skip the variation between
  // tiles.
  const config::TroopTemplate* troopTemplate = troop.TemplateAsTroop();
  if (!troopTemplate) {
    world.Trace("Trying to pathfind with", troop, "what are you thinking?!");
  } else if (troopTemplate->buildingPathPointHealth != 0) {
    healthToCostMultiplier_ = battle_.pathFinderGlobalBuildingCrossCostMultiplier /
                              troopTemplate->buildingPathPointHealth;
    halfRandFactor_ = battle_.pathFinderTileRandomness * 0.5f;
    randFactor_ = battle_.pathFinderTileRandomness / kRandAccuracy;
  }

  // On its way it only stops for what it doesn't prefer, and without preferences it prefers all.
  if (navigation_ && !navigation_->PrimaryPreferences().empty()) {
    preferences_ = world.Tags().OfList(navigation_->PrimaryPreferences());
    // AcceptEnRouteTile calls TakeTargetAt only when this is set, which is why navigation_ is used
    // there without a null check.
    takesTargetsEnRoute_ = true;
  }
}

void TroopPathFinderControls::SetParams(TroopPathParams params) {
  params_ = params;
  SetGoalRange(troop_.Abilities().GetPathfindingRange());
}

void TroopPathFinderControls::SetGoalRange(float attackRange) {
  // An attack range of 3 gives 2.5 tiles, squared 6.25. A range under half a tile gives 0, and
  // AcceptEnRouteTile then skips its range test.
  goalRange_ = params_.firstPass ? 1 : std::max(0.0f, attackRange - 0.5f);
  goalRangeSq_ = goalRange_ * goalRange_;
}

PathPoints TroopPathFinderControls::Search(PathFinder& finder, const PathRequest& request) {
  if (takesTargetsEnRoute_) castable_ = TargetFilter(troop_, ability_);  // it may have been hacked
  return finder.Search(*this, request);
}

float TroopPathFinderControls::GetCost(const TileEntity& barrier) const {
  const EntityStatus& status = barrier.Status();
  // With a base of 1, a cap of 10 and 0.01 per health point, 500 health costs 6 and 2000 health
  // costs 10. The two factors below apply after the cap, so the result can exceed it.
  float cost =
      std::min(battle_.pathFinderMaxBuildingCrossCost,
               battle_.pathFinderBaseBuildingCrossCost + status.Health() * healthToCostMultiplier_);
  if (status.TargetableHealth() <= 0) cost *= 2;
  if (params_.reducedWallCost && barrier.IsWall()) cost *= battle_.cheaperWallCostMultiplier;
  return cost;
}

bool TroopPathFinderControls::TakeTargetAt(const TileContainer& tile, TilePosition goal) {
  TileEntity* target = nullptr;
  if (!navigation_->IsCurrentTargetHighPriority() && EntityIsValidTarget(tile.GetBuilding())) {
    target = tile.GetBuilding();
  } else if (NeedsTargetInSight()) {
    target = FindTargetInSight(tile, goal);
  }
  if (!target) return false;
  // Compared before the target is set, or no change would ever be counted. Finding the present
  // target again still accepts the tile.
  if (target != navigation_->TargetEntity()) ++retargets_;
  navigation_->SetTargetEntity(target, /*soft=*/true);
  return true;
}

// The nearest defence that sees the tile, unless the goal is still much further off than that.
TileEntity* TroopPathFinderControls::FindTargetInSight(const TileContainer& tile,
                                                       TilePosition goal) const {
  const Vector3 corner = tile.Position().ToVector3();
  TileEntity* nearest = nullptr;
  float nearestSq = std::numeric_limits<float>::max();
  for (const TileContainer::LineOfSight& sight :
       tile.LinesOfSightWithin(TruncateToInt(goalRange_))) {
    const float distanceSq = SqrMagnitude(sight.entity->CenterPosition() - corner);
    // The cheap distance test comes first, so the target filter runs only for entities that would
    // become the nearest.
    if (distanceSq < nearestSq && EntityIsValidTarget(sight.entity)) {
      nearest = sight.entity;
      nearestSq = distanceSq;
    }
  }
  // With a factor of 0.25 and the goal 10 tiles away this is 25: a defence 6 tiles off (36) is
  // taken, one 4 tiles off (16) is not. Nearer the goal the bar drops.
  const float leastSq = (tile.Position() - goal).GetSqrMagnitude() *
                        troop_.World().Tunables().GamePlay_PathFindShootRangeCost;
  return nearestSq >= leastSq ? nearest : nullptr;
}

bool TroopPathFinderControls::EntityIsValidTarget(const TileEntity* entity) const {
  return entity && entity->Status().threat > 0 && !entity->HasAnyTag(preferences_) &&
         entity->Targetable() && (!ability_ || castable_.Accepts(*entity));
}

PathPoints TroopPathSearch::Find(TileEntity& troop, Vector3 goal, const TroopPathParams& params,
                                 const config::AbilityTemplate* techniqueAbility) {
  TileWorld& world = troop.World();
  // The controls stay bound to the troop of the first call, so one TroopPathSearch must serve one
  // troop. A technique ability counts only in that first call.
  if (controls_) {
    controls_->SetParams(params);
  } else {
    const int32_t seed = world.Random("TroopPathSearch::Find").Range(1, 100000);
    controls_.emplace(troop, seed, params, techniqueAbility);
  }
  const Vector2 onMap = ClampToMap(ToVector2(goal), world.Tiles());
  return world.Tiles().FindPath(ToVector2(troop.CenterPosition()), onMap, *controls_);
}

}  // namespace vorn
