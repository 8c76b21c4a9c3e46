/*
 * The parts of a search that are the same for all controls: laying out the nodes, starting afresh,
 * reading the path back and finding the neighbours at the border. Begin must come before any
 * expansion, and TraceBack relies on the origins noted since then.
 */
#include "sim/movement/paths/path_finder.h"

#include <algorithm>

namespace vorn {

PathFinder::PathFinder(const TileContainer* tiles, const TileArea& grid)
    : tiles_(tiles),
      grid_(grid),
      inner_{grid.minX + 1, grid.minY + 1, grid.maxX - 1, grid.maxY - 1},
      height_(grid.maxY - grid.minY + 1),
      nodes_(static_cast<size_t>((grid.maxX - grid.minX + 1) * height_)),
      open_(nodes_.size()) {
  // Nodes run column by column, so a step in x skips a whole height: with a height of 50, the step
  // {1, -1} is 50 - 1 = 49.
  for (uint32_t direction = 0; direction < kDirections; ++direction) {
    offsets_[direction] = kSteps[direction].x * height_ + kSteps[direction].y;
  }
}

PathNodeId PathFinder::NodeAt(Vector2 point) const {
  // The shift comes first and rounds: a point a hair short of a tile may count as in it.
  const auto index = [](float coordinate, int32_t min, int32_t max) {
    return std::clamp(FloorToInt(coordinate - static_cast<float>(min)), 0, max - min);
  };
  return static_cast<PathNodeId>(index(point.x, grid_.minX, grid_.maxX) * height_ +
                                 index(point.y, grid_.minY, grid_.maxY));
}

void PathFinder::Begin(PathNodeId start, float distanceToGoal) {
  // A new number makes all nodes of earlier searches count as unreached, without clearing them.
  // Once it wraps to 0, old numbers could match again, hence the one full reset; 0 stays the mark
  // of a node never reached.
  if (++search_ == 0) {  // the numbers have run out
    std::fill(nodes_.begin(), nodes_.end(), Node{});
    search_ = 1;
  }
  nodes_[start] = {.search = search_};
  open_.Clear();
  open_.Insert(start, distanceToGoal);
}

PathPoints PathFinder::TraceBack(PathNodeId start, PathNodeId end) const {
  PathPoints points;
  for (PathNodeId node = end;; node = nodes_[node].origin) {
    points.push_back(tiles_[node].PathPoint());
    // Checked after the point is added, so the start is included and its origin, which leads
    // nowhere, is never followed.
    if (node == start) break;
  }
  std::reverse(points.begin(), points.end());
  return points;
}

PathFinder::Directions PathFinder::DirectionsAtBorder(TilePosition tile, uint32_t turn) const {
  Directions directions;
  for (uint32_t direction = 0; direction < kDirections; ++direction) {
    const TilePosition neighbour = tile + kSteps[direction];
    if (grid_.Contains(neighbour.x, neighbour.y)) directions.push_back(direction);
  }
  // The turn counts among the neighbours that are left, not among all eight: in a corner with
  // three, turn 7 starts at 7 % 3 = 1.
  std::rotate(directions.begin(), directions.begin() + turn % directions.size(), directions.end());
  return directions;
}

}  // namespace vorn
