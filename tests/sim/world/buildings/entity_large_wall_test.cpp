/*
 * Checks how two large walls standing near each other are joined by a segment entity between them.
 * Walls builds a world with one wall at (20, 20), and the tests add a second wall or a crate
 * beside it, let a few ticks pass and look at the segments that result. The wall under test hands
 * out its segments by direction, while the count runs over the whole world, so a pair joined from
 * both sides would show up as two.
 */
#include "sim/world/buildings/entity_large_wall.h"

#include <gtest/gtest.h>

#include "sim/support/test_world.h"
#include "sim/world/buildings/entity_selectable.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

using enum DualWallDirection;

struct Walls : TestWorld {
  Walls() : TestWorld("buildings { id: 'crate' width: 1 height: 1 base_entity { hp: 10 } }") {}

  EntitySlaveWall* Segment(DualWallDirection direction) {
    return wall.FindComponent<EntityLargeWall>()->GetWall(direction);
  }
  // Once all have settled.
  auto CountSegments() {
    // Segments come and go during ticks, so counting advances the world; a call to this is also
    // what lets a preceding change take effect.
    Tick(3);
    return std::ranges::count_if(World().Entities().All(), &TileEntity::IsWallSlave);
  }

  TileEntity& wall = AddBuilding("wall-1", {20, 20});
};

TEST(EntityLargeWall, TwoWallsAreJoinedOnceAndHalfway) {
  // The offsets lie on one side of the wall only: (-2, -1) is here, its mirror (2, 1) is not.
  const std::pair<Vector2, DualWallDirection> cases[] = {
      {{-2, -1}, TopSlightLeft}, {{-2, 0}, Top1},     {{-3, 0}, Top2},
      {{-2, 1}, TopSlightRight}, {{-2, 2}, TopRight}, {{-1, 2}, RightSlightTop},
      {{0, 2}, Right1},          {{0, 3}, Right2},    {{1, 2}, RightSlightBottom},
      {{2, 2}, BottomRight},     {{-3, -1}, Invalid}, {{1, 3}, Invalid},
      {{-4, 0}, Invalid},
  };
  for (const auto& [offset, direction] : cases) {
    SCOPED_TRACE(testing::Message() << offset.x << ", " << offset.y);
    Walls walls;
    TileEntity& other = walls.AddBuilding("wall-1", Vector2{20, 20} + offset);
    ASSERT_EQ(walls.CountSegments(), direction == Invalid ? 0 : 1);
    if (direction == Invalid) continue;
    const EntitySlaveWall* segment = walls.Segment(direction);
    ASSERT_NE(segment, nullptr);
    EXPECT_EQ(segment->connectingWall, &other);
    // The wall covers 2 x 2 tiles, so its centre is (21, 21). With offset (-3, 0) the segment is
    // centred at (19.5, 21).
    EXPECT_EQ(segment->CenterPosition(), ToVector3(Vector2{21, 21} + offset * 0.5f));
  }
}

TEST(EntityLargeWall, ASegmentSharesItsWallsHealthAndGoesWithEitherEnd) {
  for (const bool ownEnd : {true, false}) {
    Walls walls;
    TileEntity& other = walls.AddBuilding("wall-1", {18, 20});
    walls.Tick();
    TileEntity& segment = walls.Segment(Top1)->Entity();
    EXPECT_TRUE(segment.HasTag("wallmiddle"));
    segment.Status().SetHealth(123);
    EXPECT_EQ(walls.wall.Status().Health(), 123);

    (ownEnd ? segment : other).Status().SetHealth(0);
    EXPECT_EQ(walls.CountSegments(), 0);
    EXPECT_EQ(walls.wall.IsRemoved(), ownEnd);
  }
}

TEST(EntityLargeWall, AGapIsBridgedOnlyWhileItIsFree) {
  Walls walls;
  walls.AddBuilding("wall-1", {17, 20});
  EXPECT_EQ(walls.CountSegments(), 1);
  // The walls cover columns 17-18 and 20-21, and the crate takes one tile of column 19 between
  // them.
  TileEntity& crate = walls.AddBuilding("crate", {19, 21});
  EXPECT_EQ(walls.CountSegments(), 0);
  crate.Remove();
  EXPECT_EQ(walls.CountSegments(), 1);
}

TEST(EntityLargeWall, ADraggedWallIsLooseWhileItHoversOverABuilding) {
  Walls walls;
  walls.AddBuilding("wall-1", {18, 20});
  walls.AddBuilding("crate", {21, 22});
  EntitySelectable& drag = *walls.wall.Selectable();
  drag.StartMoving();
  // One tile down, the wall would cover the crate's tile (21, 22). Without the crate it would be
  // at offset (-2, -1) from its neighbour, which does join, so the overlap is what loosens it.
  drag.UpdateMoving({0, 1, 0});
  EXPECT_EQ(walls.CountSegments(), 0);
  drag.CancelMoving();
  EXPECT_EQ(walls.CountSegments(), 1);
}

}  // namespace
}  // namespace vorn
