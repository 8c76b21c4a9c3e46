/*
 * Finds where a shuttle can land and where the troops of a shuttle come out. The search goes over
 * the tiles of all landing zones of the battle and keeps the nearest one with no shuttle on or
 * next to it. For a troop, the attacker's state names the shuttle template and the world is asked
 * for the shuttle itself. If it is there, its own landing zone is used; if not, the point is where
 * a new shuttle would land.
 */
#include "sim/world/space/landing.h"

#include <cmath>
#include <limits>

#include "sim/battle/setups/world_setup.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/movement/shuttles/shuttle_navigation.h"
#include "sim/world/space/tile_map.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

// Null for an entity that has no navigation as well as for one that moves in another way, since
// dynamic_cast passes null through.
const ShuttleNavigation* AsShuttle(const TileEntity& entity) {
  return dynamic_cast<const ShuttleNavigation*>(entity.Navigation());
}

// A zone may lie off the grid, but what lies a whole map away is not looked at.
TileArea TilesOf(const config::LandingPadTemplate& zone) {
  if (!zone.bounds || !zone.bounds->min || !zone.bounds->size) return {};
  const config::Vector2f& min = *zone.bounds->min;
  const config::Vector2f& size = *zone.bounds->size;
  constexpr int32_t kSide = TileMap::kMaxSide;
  // The far edge goes through LastBelow and not TruncateToInt, because the area includes its last
  // tile while the zone ends before its edge.
  return TileArea{TruncateToInt(min.x), TruncateToInt(min.y), TileArea::LastBelow(min.x + size.x),
                  TileArea::LastBelow(min.y + size.y)}
      .Within({-kSide, -kSide, 2 * kSide, 2 * kSide});
}

// Of the tiles that `isFree` accepts, by the sum of the two distances; the first on a tie.
template <class IsFree>
LandingSpot FindNearestSpot(float x, float y, const TileWorld& world, IsFree isFree) {
  LandingSpot best;
  // The largest float lets the first free tile win. If no zone has a free tile, the default
  // LandingSpot is returned.
  float bestDistance = std::numeric_limits<float>::max();
  for (const config::LandingPadTemplate& zone : world.Setup().LandingZones()) {
    const TileArea area = TilesOf(zone);
    for (TilePosition tile{area.minX, 0}; tile.x <= area.maxX; ++tile.x) {
      for (tile.y = area.minY; tile.y <= area.maxY; ++tile.y) {
        const Vector3 position = tile.ToVector3();
        const float distance = std::abs(x - position.x) + std::abs(y - position.y);
        // The cheap comparison comes first, so `isFree`, which may look at many entities, is asked
        // only about tiles that would win. From (5, 5), a position at (7, 6) scores 2 + 1 = 3; a
        // later one that also scores 3 doesn't replace it.
        if (distance < bestDistance && isFree(tile)) {
          best = {position, &zone};
          bestDistance = distance;
        }
      }
    }
  }
  return best;
}

bool HasNoShuttle(const TileContainer& tile) {
  return TileMap::ForEachEntityInTile(tile,
                                      [](const TileEntity& entity) { return !AsShuttle(entity); });
}

// Null when the world has no attacker state, when the troop belongs to no shuttle, or when that
// shuttle isn't in the world.
const TileEntity* FindShuttleOf(const config::TroopTemplate& troop, const TileWorld& world) {
  const WorldAttackerState* attacker = world.AttackerState();
  const auto* shuttle = attacker ? attacker->GetShuttleTemplateForTroop(troop.id) : nullptr;
  return shuttle ? world.Entities().FindShuttle(shuttle) : nullptr;
}

}  // namespace

LandingSpot CalculateLandingPositionForShuttle(float x, float y, const TileWorld& world) {
  // A spot needs its own tile and the eight around it free of shuttles: for tile (4, 4) that is 3
  // to 5 on both axes. Other entities don't stand in the way.
  return FindNearestSpot(x, y, world, [&](TilePosition tile) {
    return world.Tiles().ForEachTileContainerInArea(
        {tile.x - 1, tile.y - 1, tile.x + 1, tile.y + 1}, HasNoShuttle);
  });
}

bool ShuttleExistsForTroop(const config::TroopTemplate& troop, const TileWorld& world) {
  return FindShuttleOf(troop, world) != nullptr;
}

// A shuttle that is in the world decides for itself, even if a nearer spot is free.
Vector3 GetShuttleSpawnPointForTroop(const config::TroopTemplate& troop, const TileWorld& world,
                                     float x, float y) {
  const TileEntity* shuttle = FindShuttleOf(troop, world);
  const ShuttleNavigation* navigation = shuttle ? AsShuttle(*shuttle) : nullptr;
  return navigation ? navigation->GetLandingZone(x, y)
                    : CalculateLandingPositionForShuttle(x, y, world).position;
}

}  // namespace vorn
