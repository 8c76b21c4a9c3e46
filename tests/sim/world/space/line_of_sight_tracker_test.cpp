/*
 * Checks which tiles a threat sees past walls and how many threats are surveyed in one tick. A
 * survey is queued first and carried out by the next tick, which leaves its results on the tiles,
 * where the tests read them by viewer and range.
 */
#include "sim/world/space/line_of_sight_tracker.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

#include "sim/world/space/shapes.h"

namespace vorn {
namespace {

// One call is enough for ten threats at most; with more, further ticks are needed before all tiles
// are up to date.
void Survey(ShapesWorld& field) {
  field.World().LineOfSightTracker()->QueueUpdateAllEntities();
  field.Tick();
}

TEST(LineOfSight, WallsCastShadowsUntilTheyFall) {
  ShapesWorld field;
  TileEntity& post = field.AddBuilding("post", {10, 10});
  TileEntity& east = field.AddBuilding("fence", {12, 10});
  for (const Vector2 tile : {Vector2{7, 10}, {13, 14}, {12, 15}}) field.AddBuilding("fence", tile);
  Survey(field);

  const struct {
    TilePosition tile;
    int range;
    bool seen;
  } cases[] = {
      {{10, 3}, 7, true},   {{10, 3}, 6, false},  {{10, 2}, 9, false},  // seven rings
      {{11, 10}, 1, true},  {{12, 10}, 7, false}, {{15, 9}, 7, false},
      {{12, 9}, 7, false},  {{12, 11}, 7, true},  // beside the wall: after it and before it
      {{4, 9}, 7, false},   {{4, 7}, 7, true},    // where the angle wraps
      {{12, 14}, 7, false}, {{11, 14}, 7, true},  // the inside of a corner
  };
  for (const auto& [tile, range, seen] : cases) {
    EXPECT_EQ(field.Tile(tile.x, tile.y).IsSeenBy(post, range), seen) << tile.x << ", " << tile.y;
  }

  // No survey is queued by hand here: removing the wall is enough for the next tick to look again.
  east.Remove();
  field.Tick();
  EXPECT_TRUE(field.Tile(15, 9).IsSeenBy(post, 5));
  // A new survey adds a line to the tile and leaves the earlier one, so the number of lines is not
  // the number of viewers.
  EXPECT_EQ(field.Tile(11, 10).LinesOfSightWithin(7).size(), 2);  // once for each survey
}

TEST(LineOfSight, TenThreatsATick) {
  ShapesWorld field;
  std::vector<TileEntity*> posts;
  for (float x = 1; x <= 15; ++x) posts.push_back(&field.AddBuilding("post", {x, 5}));
  const TileEntity& harmless = field.AddBuilding("box-1", {1, 9});
  // A post that has been surveyed sees its own tile at range 0, so counting those tells how many
  // had their turn.
  const auto surveyed = [&] {
    return std::ranges::count_if(posts, [&](const TileEntity* post) {
      return field.Tiles().Get(post->CenterPosition())->IsSeenBy(*post, 0);
    });
  };
  Survey(field);
  EXPECT_EQ(surveyed(), 10);
  field.Tick();
  EXPECT_EQ(surveyed(), 15);
  // This box differs from a post in having no defensiveValue, and so it is never surveyed.
  EXPECT_FALSE(field.Tile(1, 9).IsSeenBy(harmless, 7));

  // The nearest first, and of two as near the one that was surveyed first.
  std::vector<TileEntity*> viewers;
  // Tile 3 holds posts[2]. Its neighbours at x = 2 and x = 4 are equally near, and posts[1] had
  // its turn before posts[3].
  for (const auto& sight : field.Tile(3, 5).LinesOfSightWithin(1)) viewers.push_back(sight.entity);
  EXPECT_EQ(viewers, (std::vector{posts[2], posts[1], posts[3]}));
}

}  // namespace
}  // namespace vorn
