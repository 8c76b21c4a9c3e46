#include "sim/world/space/path_blocking.h"

#include <algorithm>
#include <cstdlib>

#include "sim/world/space/tile_map.h"

namespace vorn {
namespace {

// Far longer than any map; it keeps a line to nowhere from taking for ever.
constexpr float kLongestLine = 16384;  // [tiles]

class Blockers {
 public:
  Blockers(const TileMap& map, const TileEntity* target, const CheckTileParameters& parameters)
      : map_(map), target_(target), parameters_(parameters) {}

  // The target's own building counts too: a line that gets there has arrived.
  TileEntity* On(const TileContainer& tile) const {
    TileEntity* building = tile.GetBuildingIfBlocking();
    if (building && building == target_) return building;
    if (parameters_.includeOtherBots) {
      if (TileEntity* unit = tile.GetBlockingUnit(target_, parameters_.outerPosition)) return unit;
    }
    if (parameters_.includeNonCanvasWalkables) {
      if (TileEntity* solid = tile.GetNonCanvasWalkableBuilding()) return solid;
    }
    return parameters_.includeBuildings && building ? building : tile.GetWallSegment();
  }

  // On a tile that a step skipped, or on both corners that it squeezed between.
  TileEntity* Between(const TileContainer& from, const TileContainer& to) const {
    if (from.X() != to.X() && from.Y() != to.Y()) {
      return On(to.X(), from.Y()) ? On(from.X(), to.Y()) : nullptr;
    }
    if (std::abs(from.X() - to.X()) >= 2) return On(std::min(from.X(), to.X()) + 1, to.Y());
    if (std::abs(from.Y() - to.Y()) >= 2) return On(to.X(), std::min(from.Y(), to.Y()) + 1);
    return nullptr;
  }

 private:
  TileEntity* On(int32_t x, int32_t y) const { return On(*map_.Get(x, y)); }

  const TileMap& map_;
  const TileEntity* target_;
  const CheckTileParameters& parameters_;
};

// The parts of a large wall are one entity here: they share a status.
TileEntity* NullOrDifferent(TileEntity& found, const TileEntity* target) {
  return target && &found.Status() == &target->Status() ? nullptr : &found;
}

}  // namespace

TileEntity* IsPathBlocked(Vector3 start, Vector3 end, const TileWorld& world,
                          const TileEntity* target, const CheckTileParameters& parameters) {
  const TileMap& map = world.Tiles();
  const Blockers blockers(map, target, parameters);
  const float length = Distance(end, start);
  if (length == 0) return nullptr;
  const Vector3 direction = (end - start) / length;

  const TileContainer* previous = nullptr;
  for (float way = 0; way < std::min(length, kLongestLine); ++way) {
    const TileContainer* tile = map.Get(start + direction * way);
    if (tile) {
      TileEntity* blocker = blockers.On(*tile);
      if (!blocker && previous) blocker = blockers.Between(*previous, *tile);
      if (blocker) return NullOrDifferent(*blocker, target);
    }
    previous = tile;
  }
  return nullptr;
}

}  // namespace vorn
