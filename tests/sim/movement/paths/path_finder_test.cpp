/*
 * Checks the optimised path search against a slow, literal one on thousands of small random maps.
 * Each round draws a start, a goal and a set of costs, copies the costs, and gives one copy to
 * FindPath and the other to PlainSearch, which takes the world's tick number as its seed. Both the
 * points of the path and the order in which tiles were visited must agree. The copy has to be made
 * before either search runs, since the visits are recorded in the controls.
 */
#include "sim/movement/paths/path_finder.h"

#include <gtest/gtest.h>

#include <random>
#include <vector>

#include "sim/world/space/shapes.h"

namespace vorn {
namespace {

using Points = std::vector<Vector2>;

constexpr int kSide = 18;  // of the grid of a map of 2 by 2
constexpr int kMin = -TileMap::kMargin;

// Numbers the tiles column by column from the corner of the margin. With a margin of 8, tile (-8,
// -8) is 0 and tile (0, 0) is 8 * 18 + 8 = 152.
int Number(TilePosition tile) {
  return (tile.x - kMin) * kSide + (tile.y - kMin);
}

// Costs by chance, from so few values that ties are everywhere.
class RandomControls : public PathFinderControls {
 public:
  // A factor of 0 makes the search blind to the goal. A factor of 2 overestimates, so the path
  // found depends on the order of visits and not on its cost alone.
  explicit RandomControls(std::mt19937& random) : estimateFactor_(random() % 3) {
    const uint32_t impassable = random() % 60;  // of 100
    const uint32_t variety = 1 + random() % 5;
    for (int i = 0; i < kSide * kSide; ++i) {
      const float cost = static_cast<float>(random() % variety) * 0.7f - 0.1f;
      tileCosts_.push_back(random() % 100 < impassable ? kImpassable : cost);
      tolls_.push_back(static_cast<float>(random() % variety));
    }
    // Drawn from four times as many numbers as there are tiles, so about three maps in four have
    // no shelter and the search can end at the goal alone.
    shelter_ = static_cast<int>(random() % (4 * kSide * kSide));
  }

  PathPoints Search(PathFinder& finder, const PathRequest& request) override {
    return finder.Search(*this, request);
  }
  float GetTileCost(const TileContainer& tile) const { return tileCosts_[Number(tile.Position())]; }
  float GetPassingCost(const PathStep& step) const {
    // The corners weigh differently so that a mix-up shows: tolls of 1 and 3 give 7, but 5 the
    // other way round.
    return step.diagonal ? Toll(step.cornerA) + 2 * Toll(step.cornerB) : Toll(step.to);
  }
  float GetDistToGoal(TilePosition tile, TilePosition goal) const {
    return PathFinderControls::GetDistToGoal(tile, goal) * estimateFactor_;
  }
  bool AcceptEnRouteTile(const TileContainer& tile, TilePosition) {
    visited.push_back(Number(tile.Position()));
    return visited.back() == shelter_;
  }

  std::vector<int> visited;

 private:
  float Toll(const TileContainer& tile) const { return tolls_[Number(tile.Position())]; }

  float estimateFactor_;
  std::vector<float> tileCosts_;
  std::vector<float> tolls_;
  int shelter_;
};

// The search that recorded battles rely on, step by step and with no thought of speed.
class PlainSearch {
 public:
  // Good for a single Run, because the nodes keep their states afterwards.
  PlainSearch(const TileMap& map, RandomControls& controls) : map_(map), controls_(controls) {}

  Points Run(TilePosition start, TilePosition goal, uint32_t seed) {
    Node& first = nodes_[Number(start)];
    first.tile = map_.Get(start.x, start.y);
    Insert(first);
    for (; size_ > 0; ++seed) {
      Node& node = Pop();
      // The goal is tested first and therefore never enters the visited list, which the other
      // search has to match.
      if (node.tile->Position() == goal || controls_.AcceptEnRouteTile(*node.tile, goal)) {
        Points points;
        for (Node* step = &node; step; step = step->origin) {
          points.insert(points.begin(), step->tile->PathPoint());
        }
        return points;
      }
      // The start went into the heap still Unvisited. Closing it here, before its neighbours look
      // around, keeps it from being inserted again.
      node.state = Closed;
      std::vector<const TileContainer*> neighbours;
      for (const int dx : {-1, 0, 1}) {
        for (const int dy : {0, -1, 1}) {
          const TileContainer* tile = map_.Get(node.tile->X() + dx, node.tile->Y() + dy);
          if (tile && tile != node.tile) neighbours.push_back(tile);
        }
      }
      for (size_t i = 0; i < neighbours.size(); ++i) {
        // The seed grows with each node taken, which turns the order of neighbours. With seed 7
        // and 8 neighbours the first is (7 + 0 + 1) % 8 = 0, and for the next node it is 1.
        Step(node, *neighbours[(seed + i + 1) % neighbours.size()], goal);
      }
    }
    return {};
  }

  int staleUpdates = 0;

 private:
  enum State { Unvisited, Open, Closed };
  struct Node {
    const TileContainer* tile = nullptr;
    State state = Unvisited;
    float fromStart = 0;
    float total = 0;
    Node* origin = nullptr;
    size_t heapIndex = 0;
  };

  void Step(Node& from, const TileContainer& tile, TilePosition goal) {
    Node& to = nodes_[Number(tile.Position())];
    const float tileCost = controls_.GetTileCost(tile);
    if (to.state == Closed || tileCost == PathFinderControls::kImpassable) return;
    const bool diagonal = from.tile->X() != tile.X() && from.tile->Y() != tile.Y();
    float cost = (from.fromStart + (diagonal ? 1.4142135f : 1)) + tileCost;
    // The passing cost is asked for only if the step would be an improvement without it, and the
    // sum is then compared again. An open tile at 3.0 that is offered 2.5 plus a toll of 1 stays
    // as it is.
    if (to.state == Unvisited || to.fromStart > cost) {
      cost += controls_.GetPassingCost({tile, diagonal, *map_.Get(from.tile->X(), tile.Y()),
                                        *map_.Get(tile.X(), from.tile->Y())});
    }
    if (to.state == Open && !(cost < to.fromStart)) return;
    to.tile = &tile;
    to.fromStart = cost;
    to.total = cost + controls_.GetDistToGoal(tile.Position(), goal);
    to.origin = &from;
    if (std::exchange(to.state, Open) == Unvisited) return Insert(to);
    // Pop moves the last node to the front without renewing its heapIndex, which only Swap does.
    // If that node stays in front, its index is stale, and Up and Down work on whatever slot it
    // names. The order of visits depends on this.
    staleUpdates += to.heapIndex >= size_ || heap_[to.heapIndex] != &to;
    Up(to.heapIndex);
    Down(to.heapIndex);
  }

  void Insert(Node& node) {
    heap_[node.heapIndex = size_] = &node;
    Up(size_++);
  }
  Node& Pop() {
    Node& top = *heap_[0];
    heap_[0] = heap_[--size_];
    Down(0);
    return top;
  }
  void Swap(size_t a, size_t b) {
    std::swap(heap_[a], heap_[b]);
    heap_[a]->heapIndex = a;
    heap_[b]->heapIndex = b;
  }
  void Up(size_t i) {
    // Strictly less, so equal totals stay where they are. With so many ties, another comparison
    // would change the path.
    for (; i > 0 && heap_[i]->total < heap_[(i - 1) / 2]->total; i = (i - 1) / 2) {
      Swap(i, (i - 1) / 2);
    }
  }
  void Down(size_t i) {
    size_t least = i;
    for (const size_t child : {2 * i + 1, 2 * i + 2}) {
      if (child < size_ && heap_[child]->total < heap_[least]->total) least = child;
    }
    if (least == i) return;
    Swap(i, least);
    Down(least);
  }

  const TileMap& map_;
  RandomControls& controls_;
  Node nodes_[kSide * kSide];
  Node* heap_[kSide * kSide] = {};
  size_t size_ = 0;
};

TEST(PathFinder, VisitsAndFindsWhatThePlainSearchDoes) {
  ShapesWorld field;
  field.Setup().width = field.Setup().height = 2;
  std::mt19937 random(7);
  const auto anywhere = [&] { return kMin + static_cast<int>(random() % kSide); };
  int found = 0, notFound = 0, staleUpdates = 0;
  for (int round = 0; round < 4000; ++round) {
    const TilePosition start{anywhere(), anywhere()};
    const TilePosition goal{anywhere(), anywhere()};
    if (goal.x < 0 && goal.y < 0) continue;  // that would stand for no goal
    RandomControls controls(random);
    RandomControls same = controls;
    // Sets the seed of both searches.
    field.World().SetTickNumber(random() % 2000);

    const PathPoints path =
        field.Tiles().FindPath(start.ToCentreVector2(), goal.ToCentreVector2(), controls);
    PlainSearch plain(field.Tiles(), same);
    ASSERT_EQ(Points(path.begin(), path.end()), plain.Run(start, goal, field.World().TickNumber()))
        << "round " << round;
    ASSERT_EQ(controls.visited, same.visited) << "round " << round;
    ++(path.empty() ? notFound : found);
    staleUpdates += plain.staleUpdates;
  }
  EXPECT_GT(found, 500);
  EXPECT_GT(notFound, 500);
  EXPECT_GT(staleUpdates, 50);  // the heap's oddity was put to the test
}

}  // namespace
}  // namespace vorn
