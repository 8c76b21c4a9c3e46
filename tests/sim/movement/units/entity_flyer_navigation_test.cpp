/*
 * Checks the flight of troops that attack in passing. PlanStrafeRun is tested alone first: from a
 * position, a heading and an aim it gives a list of points that ends at the aim. A whole flyer is
 * then ticked through a battle, to see that it goes from target to target and keeps moving when
 * none is left.
 */
#include "sim/movement/units/entity_flyer_navigation.h"

#include "sim/movement/plain_units.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"

namespace vorn {
namespace {

TEST(StrafeRun, GoesStraightAtAnAimAhead) {
  const StrafeRun run = PlanStrafeRun({0, 0, 0}, {1, 0, 0}, {10, 0, 0});
  EXPECT_EQ(std::vector(run.begin(), run.end()),
            (std::vector<Vector3>{{0.5f}, {3.5f}, {4.5f}, {7.5f}, {10}}));
}

TEST(StrafeRun, TurnsToTheSideOfAnAimBehind) {
  for (const float side : {1.0f, -1.0f}) {
    // The aim lies almost straight behind, and the sign of its y decides to which side the run
    // turns.
    const Vector3 aim{-10, side, 0};
    const StrafeRun run = PlanStrafeRun({0, 0, 0}, {1, 0, 0}, aim);
    // The run is still going forward here, but is already level with the aim in y. From (3.5, 0)
    // to this point gives the heading used below. Its step across is (-0.8, 0.6), so x becomes
    // 4.25 + 0.1875 - 0.8 and y becomes 1 + 0.25 + 0.6.
    EXPECT_EQ(run[2], (Vector3{4.25f, side, 0}));
    // That heading is (0.75, 1): a quarter of it on, and one tile across.
    EXPECT_TRUE(IsNear(run[3], {3.6375f, 1.85f * side, 0}));
    // It now heads within 60 degrees of the aim.
    EXPECT_TRUE(IsNear(run[4], run[3] + Normalized(aim - run[3])));
    EXPECT_EQ(run.back(), aim);
  }
}

TEST(EntityFlyerNavigation, StrafesOneTargetAfterAnotherOverWallsAndThenCircles) {
  TestWorld field(
      PlainUnits() +
      PlainTroop{
          .ability = "range { max: 4 } castTime: 0.1 cooldown: 0.5 damage { min: 10 max: 10 }",
          .line = "speed: 5",
          .identity = "flightHeight: 2"}
          .Named("wasp"));
  const TileEntity& near = field.AddBuilding("post", {20, 20});
  const TileEntity& far = field.AddBuilding("post", {30, 25});
  const TileEntity& brick = field.AddBuilding("brick", {15, 20});
  const TileEntity& wasp = field.AddTroop("wasp", {10.5f, 20.5f});
  EXPECT_EQ(wasp.TargetEntity(), &near);
  EXPECT_EQ(wasp.Position().Facing(), (Vector3{1, 0, 0}));

  const uint32_t draws = field.World().RandomDrawCount();
  field.Tick();
  EXPECT_EQ(field.World().RandomDrawCount(), draws + 2);  // the scatter of its aim
  ASSERT_TRUE(field.TickUntil([&] { return near.IsRemoved() && far.IsRemoved(); }, 400));
  // The brick stands right on the line from the wasp to the near post, yet was not attacked.
  EXPECT_EQ(brick.Status().HealthRatio(), 1);

  field.Tick(30);
  const Vector3 before = wasp.CenterPosition();
  field.Tick();
  EXPECT_GT(Distance(wasp.CenterPosition(), before), 0.2f);
  // Even at 0.2 a tick, 50 ticks straight on would take it 10 tiles away, so staying nearer means
  // that it turns.
  field.Tick(50);
  EXPECT_LT(Distance(wasp.CenterPosition(), before), 10);
  EXPECT_EQ(wasp.CenterPosition().z, 2);
}

}  // namespace
}  // namespace vorn
