// A* over the tiles of a map, in eight directions, at the costs that a kind of PathFinderControls
// names. The order in which it tries neighbours and adds costs decides between equal paths, so it
// is part of every recorded battle. It runs one search at a time, and a search allocates nothing.
#pragma once

#include <bit>
#include <cstdint>
#include <limits>
#include <vector>

#include "sim/movement/paths/path_finder_controls.h"
#include "sim/movement/paths/path_node_heap.h"
#include "sim/world/space/tile_area.h"

namespace vorn {

class PathFinder {
 public:
  // `tiles` holds all of `grid`, column after column; a node has the number of its tile.
  PathFinder(const TileContainer* tiles, const TileArea& grid);

  // Of the tile in which the point lies, or else of the nearest on the grid's border.
  PathNodeId NodeAt(Vector2 point) const;

  // Flattened: with all that it calls inlined, it is a tenth faster. Clang flattens only a
  // function's own calls, so those that matter are marked one by one, down to the controls' own.
  template <class Controls>
  [[gnu::flatten]] PathPoints Search(Controls& controls, const PathRequest& request);

  uint64_t NodesExpanded() const { return nodesExpanded_; }  // by all searches so far

 private:
  static constexpr uint32_t kDirections = 8;
  static constexpr TilePosition kSteps[kDirections] = {{-1, 0}, {-1, -1}, {-1, 1}, {0, -1},
                                                       {0, 1},  {1, 0},   {1, -1}, {1, 1}};
  static constexpr float kSqrtTwo = 1.4142135f;
  static constexpr float kStepLengths[kDirections] = {1, kSqrtTwo, kSqrtTwo, 1,
                                                      1, 1,        kSqrtTwo, kSqrtTwo};
  // As a node's cost: no way to it can be cheaper than the one that it has.
  static constexpr float kClosed = std::numeric_limits<float>::infinity();

  struct Node {
    uint32_t search = 0;  // the last that reached it; to any other the rest means nothing
    float startToHereCost = 0;
    float cost = 0;  // of its tile
    PathNodeId origin = 0;
  };

  void Begin(PathNodeId start, float distanceToGoal);
  PathPoints TraceBack(PathNodeId start, PathNodeId end) const;

  using Directions = SmallVector<uint32_t, kDirections>;
  Directions DirectionsAtBorder(TilePosition tile, uint32_t turn) const;

  // Whether the step leads to a new node or, passing costs aside, is a cheaper way to an open one.
  bool IsWorthTrying(PathNodeId from, uint32_t direction) const {
    const Node& to = nodes_[from + offsets_[direction]];
    const float cost = (nodes_[from].startToHereCost + kStepLengths[direction]) + to.cost;
    return (to.search != search_) | (to.startToHereCost > cost);
  }

  template <class Controls>
  [[gnu::flatten]] void Expand(const Controls& controls, PathNodeId from, TilePosition goal,
                               uint32_t turn);
  template <class Controls>
  [[gnu::flatten]] void TryStep(const Controls& controls, PathNodeId from, uint32_t direction,
                                TilePosition goal);

  const TileContainer* tiles_;
  TileArea grid_;
  TileArea inner_;  // the tiles that have all their neighbours
  int32_t height_;
  int32_t offsets_[kDirections];  // from a node to its neighbours
  std::vector<Node> nodes_;
  PathNodeHeap open_;
  uint32_t search_ = 0;
  uint64_t nodesExpanded_ = 0;
};

template <class Controls>
PathPoints PathFinder::Search(Controls& controls, const PathRequest& request) {
  const TilePosition goal = tiles_[request.goal].Position();
  Begin(request.start, controls.GetDistToGoal(tiles_[request.start].Position(), goal));
  for (uint32_t turn = request.seed + 1; !open_.Empty(); ++turn) {
    const PathNodeId node = open_.Pop();
    if (node == request.goal || controls.AcceptEnRouteTile(tiles_[node], goal)) {
      return TraceBack(request.start, node);
    }
    Expand(controls, node, goal, turn);
  }
  return {};
}

// The round over the neighbours starts one further on with each turn.
template <class Controls>
void PathFinder::Expand(const Controls& controls, PathNodeId from, TilePosition goal,
                        uint32_t turn) {
  ++nodesExpanded_;
  nodes_[from].cost = kClosed;
  const TilePosition tile = tiles_[from].Position();
  if (!inner_.Contains(tile.x, tile.y)) [[unlikely]] {
    for (const uint32_t direction : DirectionsAtBorder(tile, turn)) {
      if (IsWorthTrying(from, direction)) TryStep(controls, from, direction, goal);
    }
    return;
  }

  // Most neighbours are no use, and which ones cannot be predicted: sort them out without branches.
  uint32_t worthTrying = 0;
#pragma GCC unroll 8
  for (uint32_t direction = 0; direction < kDirections; ++direction) {
    worthTrying |= uint32_t{IsWorthTrying(from, direction)} << direction;
  }
  uint32_t left =
      std::rotr(static_cast<uint8_t>(worthTrying), static_cast<int>(turn % kDirections));
  for (; left != 0; left &= left - 1) {
    TryStep(controls, from, (turn + std::countr_zero(left)) % kDirections, goal);
  }
}

template <class Controls>
void PathFinder::TryStep(const Controls& controls, PathNodeId from, uint32_t direction,
                         TilePosition goal) {
  const auto to = static_cast<PathNodeId>(from + offsets_[direction]);
  const TileContainer& tile = tiles_[to];
  Node& node = nodes_[to];
  const bool isNew = node.search != search_;
  if (isNew) {
    node.search = search_;
    node.cost = controls.GetTileCost(tile);
    if (node.cost == PathFinderControls::kImpassable) {
      node.cost = kClosed;
      return;
    }
  }

  const TilePosition step = kSteps[direction];
  const PathStep passing{tile, step.x * step.y != 0, tiles_[from + step.y], tiles_[to - step.y]};
  const float cost = ((nodes_[from].startToHereCost + kStepLengths[direction]) + node.cost) +
                     controls.GetPassingCost(passing);
  if (!isNew && !(cost < node.startToHereCost)) return;

  node.startToHereCost = cost;
  node.origin = from;
  const float totalCostEstimate = cost + controls.GetDistToGoal(tile.Position(), goal);
  if (isNew) {
    open_.Insert(to, totalCostEstimate);
  } else {
    open_.Update(to, totalCostEstimate);
  }
}

}  // namespace vorn
