/*
 * Drags, turns and resolves buildings in an edited home and compares their tiles with places
 * worked out by hand. A drag moves the selection by the distance between the pointer's start and
 * its current point. When it stops, a building lands, swaps with another or is left floating over
 * what blocks it. A floating building stays listed as invalid until its place is freed or room is
 * found for it.
 */
#include "sim/home/editor/building_mover.h"

#include <fmt/core.h>
#include <gtest/gtest.h>

#include "sim/home/editor/edited_home.h"

namespace vorn {
namespace {

TEST(BuildingMover, MovesTheMovableTogetherByWholeTiles) {
  EditedHome home(Standing(1, "mortar-1", 10, 10) + Standing(2, "boulder-1", 20, 20) +
                  Standing(3, "wall-1", 13, 10));
  BuildingMover& mover = home.Editor().Mover();
  int steps = 0;
  const Subscription counter = mover.movingTileChanged.Subscribe([&] { ++steps; });
  home.Select({1, 2, 3});

  mover.StartMoving({1, 1, 0});
  // The boulder was selected too, but it has dropped out once the move has started.
  EXPECT_EQ(home.Selected(), (std::vector{1, 3}));
  // From the start at (1, 1) the pointer is off by (2.5, 0.5), which moves the buildings by (2,
  // 0). The next point, off by (2.2, 0.1), gives the same tile and no step; the last, off by (3.5,
  // -0.5), gives (4, 0). Halves go to the even number, and offsets count from the start, not from
  // the previous point.
  mover.UpdateMoving({3.5f, 1.5f, 0});
  EXPECT_EQ(home.TileOf(1), (TilePosition{12, 10}));
  mover.UpdateMoving({3.2f, 1.1f, 0});
  mover.UpdateMoving({4.5f, 0.5f, 0});
  mover.StopMoving();

  EXPECT_EQ(steps, 2);
  EXPECT_EQ(home.Standings(), (Corners{{1, {14, 10}}, {2, {20, 20}}, {3, {17, 10}}}));
  EXPECT_TRUE(home.Floating().empty());
}

// Moved by 10, the building has its corner exactly on the other's at x = 20; by 11 it merely
// overlaps. Levels may differ, but two walls don't swap, nor do different kinds. Without a swap
// the other stays where it is and the dragged one floats.
TEST(BuildingMover, SwapsOnlyEqualBuildingsThatLieExactlyOnEachOther) {
  const struct {
    const char *dragged, *other;
    float by;
    bool swaps;
  } cases[] = {{"mortar-1", "mortar-2", 10, true},
               {"mortar-1", "mortar-2", 11, false},
               {"wall-1", "wall-1", 10, false},
               {"bolt-tower-1", "boulder-1", 10, false},
               {"bolt-tower-1", "mortar-1", 10, false}};
  for (const auto& c : cases) {
    SCOPED_TRACE(fmt::format("{} by {} onto {}", c.dragged, c.by, c.other));
    EditedHome home(Standing(1, c.dragged, 10, 10) + Standing(2, c.other, 20, 10));
    home.Drag({1}, {c.by, 0});
    EXPECT_EQ(home.TileOf(2).x, c.swaps ? 10 : 20);
    EXPECT_EQ(home.Floating().empty(), c.swaps);
  }
}

TEST(BuildingMover, AFloatingBuildingLandsWhenItsPlaceIsFreed) {
  EditedHome home(Standing(1, "mortar-1", 10, 10) + Standing(2, "wall-1", 20, 10));
  home.Drag({1}, {10, 0});
  // At (20, 11) the mortar still overlaps the wall and goes on floating. It lands later without
  // being touched itself.
  home.Drag({1}, {0, 1});
  ASSERT_EQ(home.Floating(), std::vector{1});

  home.Drag({2}, {5, 5});
  EXPECT_TRUE(home.Floating().empty());
}

TEST(BuildingMover, FindingRoomIsAMoveLikeAnyOther) {
  EditedHome home(Standing(1, "mortar-1", 10, 10) + Standing(2, "wall-1", 20, 10));
  home.Drag({1}, {10, 0});
  BuildingMover& mover = home.Editor().Mover();
  int steps = 0;
  const Subscription counter = mover.movingTileChanged.Subscribe([&] { ++steps; });

  EXPECT_TRUE(mover.AutoResolve());
  EXPECT_TRUE(home.Floating().empty());
  EXPECT_EQ(steps, 1) << "the ground would still show the old place";
}

// If the mortar covers just one movable building and fits on the base, it lands, and the wall
// floats and is selected in its stead. Otherwise the mortar goes on floating. Reselect returns
// false either way.
TEST(BuildingMover, ASecondTapLiftsTheOneBuildingUnderAFloatingOne) {
  const struct {
    const char* why;
    Vector2 to;
    int floating;
  } cases[] = {{"one", {19, 10}, 2},
               {"two", {21, 10}, 1},
               {"an obstacle", {20, 20}, 1},
               {"it would land off the base", {-1, 20}, 1}};
  for (const auto& c : cases) {
    EditedHome home(Standing(1, "mortar-1", 10, 10) + Standing(2, "wall-1", 20, 10) +
                    Standing(3, "wall-1", 22, 10) + Standing(4, "boulder-1", 20, 20) +
                    Standing(5, "wall-1", 0, 20));
    home.Drag({1}, c.to - Vector2{10, 10});
    EXPECT_FALSE(home.Editor().Reselect(home.At(1)));
    EXPECT_EQ(home.Floating(), std::vector{c.floating}) << c.why;
    EXPECT_EQ(home.Selected(), std::vector{c.floating}) << c.why;
  }
}

TEST(BuildingMover, TurnsThreeOrMoreAboutTheirMiddle) {
  const std::string row = Standing(1, "fence-1", 15, 15) + Standing(2, "fence-1", 16, 15) +
                          Standing(3, "fence-1", 17, 15);
  EditedHome left(row), right(row);
  left.Select({1, 2});
  left.Editor().Mover().RotateLeft();
  EXPECT_EQ(left.Standings(), left.known);

  left.Select({1, 2, 3});
  left.Editor().Mover().RotateLeft();
  // The left turn takes a corner (x, y) to (31 - y, x), the right turn to (y, 31 - x). Building 3
  // at (17, 15) thus goes to (16, 17) or to (15, 14).
  EXPECT_EQ(left.Standings(), (Corners{{1, {16, 15}}, {2, {16, 16}}, {3, {16, 17}}}));
  right.Select({1, 2, 3});
  right.Editor().Mover().RotateRight();
  EXPECT_EQ(right.Standings(), (Corners{{1, {15, 16}}, {2, {15, 15}}, {3, {15, 14}}}));
}

}  // namespace
}  // namespace vorn
