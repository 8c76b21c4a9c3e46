/*
 * Answers whether and where the player may place a troop, boost or technique. The checks build on
 * one another: a point is rounded to a tile, held against the script's rectangle, then against the
 * map's edge and the deploy map. GetDeployablePositionNear repeats the troop check on points
 * around a refused one, and GetDeployPositionFromView turns a screen point into the ground point
 * that such checks take. The one state kept here is the rectangle, which SetDeployRect replaces.
 */
#include "sim/battle/inputs/world_inputs.h"

#include <algorithm>

#include "config/entities/entity_common.h"
#include "foundation/math/rounding.h"
#include "records/config/action.h"
#include "records/config/combat.h"
#include "sim/battle/deployability_map.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/world/space/tile_map.h"
#include "sim/world/tile_world.h"

namespace vorn {
namespace {

constexpr int32_t kMargin = TileMap::kMargin;
// How far beyond the margin a point may lie and still be pulled back onto it.
constexpr float kNearMissTiles = 3;

// Where to look beside a point that is not allowed, in this order.
constexpr float kSearchDistances[] = {3, 6};
// Each is multiplied by the distance, axis by axis, so the offsets tried are (-3, 0), (3, 0), (0,
// 3), (0, -3), then the diagonals from (-3, -3), and only then (-6, 0) and on. A diagonal step of
// 3 is therefore about 4.2 tiles long.
constexpr Vector2 kSearchDirections[] = {{-1, 0},  {1, 0},  {0, 1},  {0, -1},
                                         {-1, -1}, {1, -1}, {-1, 1}, {1, 1}};

Vector2 ToVector2(int32_t x, int32_t y) {
  return TilePosition{x, y}.ToVector2();
}

// Nothing for a coordinate that misses the margin by far.
std::optional<float> HoldToMargin(float coordinate, int32_t side) {
  const float min = -kMargin;
  const auto max = static_cast<float>(side + kMargin);
  // With a side of 50, a point 2 tiles beyond 50 + kMargin is put on that limit, and one 4 tiles
  // beyond gives nothing.
  if (coordinate < min - kNearMissTiles || coordinate > max + kNearMissTiles) return {};
  return std::clamp(coordinate, min, max);
}

}  // namespace

void WorldInputs::SetDeployRect(const config::SetDeployZone* zone) {
  // Resetting first makes a missing zone or range lift an earlier restriction.
  troopDeployRect_ = {};
  if (!zone || !zone->x || !zone->y) return;
  troopDeployRect_.min = ToVector2(zone->x->min, zone->y->min);
  troopDeployRect_.size = ToVector2(zone->x->max, zone->y->max) - troopDeployRect_.min;
}

bool WorldInputs::InDeployRect(int32_t x, int32_t y) const {
  const Vector2 point = ToVector2(x, y);
  const Vector2 min = troopDeployRect_.min;
  const Vector2 max = min + troopDeployRect_.size;
  return point.x >= min.x && point.x < max.x && point.y >= min.y && point.y < max.y;
}

bool WorldInputs::WithinEdge(int32_t x, int32_t y) const {
  const WorldSetup& setup = World().Setup();
  return TileArea{-kMargin, -kMargin, setup.width + kMargin, setup.height + kMargin}.Contains(x, y);
}

// The edge is tested first, so the deploy map is asked only about tiles that pass it.
bool WorldInputs::CanDeployAt(int32_t x, int32_t y) const {
  return WithinEdge(x, y) && World().DeployMap().CanDeployAt(x, y);
}

bool WorldInputs::CanDeployTroop(float x, float y, const config::EntityTemplate* troop) const {
  const int32_t tileX = RoundToEvenInt(x);
  const int32_t tileY = RoundToEvenInt(y);
  if (!InDeployRect(tileX, tileY)) return false;
  // The tag waives the deploy map, but neither the script's rectangle nor the edge.
  return HasTag(troop, "deployAnywhere") ? WithinEdge(tileX, tileY) : CanDeployAt(tileX, tileY);
}

bool WorldInputs::CanDeployTechniqueAt(float x, float y) const {
  const int32_t tileX = RoundToEvenInt(x);
  const int32_t tileY = RoundToEvenInt(y);
  if (!InDeployRect(tileX, tileY)) return false;
  // A point in range of the tiles needs no leave from the deploy map. Any other must be
  // deployable, and the feature that forbids techniques there must be off.
  return World().Tiles().InRange(x, y) ||
         (!World().IsFeatureEnabled(ClientFeatureType::DisableTechniquesInDeployZone) &&
          CanDeployAt(tileX, tileY));
}

std::optional<Vector2> WorldInputs::GetDeployablePositionNear(
    float x, float y, const config::EntityTemplate* troop) const {
  if (CanDeployTroop(x, y, troop)) return Vector2{x, y};
  // The search starts from the rounded tile, while an allowed point is returned above with its
  // fractions intact.
  const Vector2 tile = ToVector2(RoundToEvenInt(x), RoundToEvenInt(y));
  for (const float distance : kSearchDistances) {
    for (const Vector2 direction : kSearchDirections) {
      const Vector2 candidate = tile + direction * distance;
      if (CanDeployTroop(candidate.x, candidate.y, troop)) return candidate;
    }
  }
  return {};
}

std::optional<Vector2> WorldInputs::GetDeployablePositionNear(
    float x, float y, const config::BattleBoost& boost) const {
  if (const auto* troop = GetBoostSpawnedTroop(boost)) {
    return GetDeployablePositionNear(x, y, troop);
  }
  // A boost that spawns no troop has only to be within the edge: the script's rectangle doesn't
  // apply, and no other point is searched for.
  if (WithinEdge(RoundToEvenInt(x), RoundToEvenInt(y))) return Vector2{x, y};
  return {};
}

Vector3 WorldInputs::GetDeployPositionFromView(
    const std::function<Vector3(Vector3)>& groundPointFromScreen, Vector3 screenPosition,
    bool withOffset) const {
  if (!groundPointFromScreen) return {};
  // The offset is in screen units, so it has to be added before the projection.
  if (withOffset) screenPosition.y += World().Tunables().Battle_DeployRadiusOffsetY;
  const Vector3 ground = groundPointFromScreen(screenPosition);
  const std::optional<float> x = HoldToMargin(ground.x, World().Setup().width);
  const std::optional<float> y = HoldToMargin(ground.y, World().Setup().height);
  // If either coordinate misses by far, neither is clamped, and the caller gets the ground point
  // as it was projected.
  return x && y ? Vector3{*x, *y, ground.z} : ground;
}

const config::TroopTemplate* GetBoostSpawnedTroop(const config::BattleBoost& boost) {
  const config::AbilityTemplate* ability = boost.ability();
  return ability && !ability->spawnTroops().empty() ? ability->spawnTroops().front() : nullptr;
}

}  // namespace vorn
