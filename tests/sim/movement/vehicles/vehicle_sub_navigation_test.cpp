/*
 * Checks how vehicles turn a target into a route, the route into steps one tile apart, and the
 * steps into movement. A target is set or appended first, then GetPath shows the steps and Drive
 * moves the entity by speed times seconds. ToldCar answers the route search with a fixed route, so
 * that cutting and driving can be checked to the number. The end of a route is usually not among
 * its steps, so a drive stops short of the target.
 */
#include <limits>

#include "records/config/combat.h"
#include "records/config/entity.h"
#include "sim/movement/plain_units.h"
#include "sim/movement/vehicles/banking.h"
#include "sim/movement/vehicles/vehicle_sub_navigation_cruising.h"
#include "sim/world/entity/entity_position.h"

namespace vorn {
namespace {

using Points = std::vector<Vector2>;

// Drives the route that it is handed, at 5 tiles a second.
class ToldCar : public VehicleSubNavigationPathed {
 public:
  ToldCar(TileEntity& entity, Points route, float drift = 0)
      : VehicleSubNavigationPathed(entity), told_(std::move(route)) {
    carSpeed_ = 5;
    driftFactor_ = drift;
    SetTargetPosition(ToVector3(told_.back()));
  }
  Points Steps() { return GetPath(1); }

  int searches = 0;

 private:
  bool FindPath(Vector2, Vector2, bool, Points& route) override {
    ++searches;
    route.insert(route.end(), told_.begin(), told_.end());
    return true;
  }

  Points told_;
};

class VehicleTest : public testing::Test {
 protected:
  TileEntity& Car(Vector2 at = {10, 10}) { return field.AddTroop("walker", at); }

  TestWorld field{PlainUnits()};
};

// A step may span a bend: 0.5 tiles before 1.5 and 0.5 after it make the step to 2. The right
// angle loses its corner, which leaves a line of length 2 with a step at {0.6, 0.8}. The turn of
// 37 degrees stays, and the step after it goes one tile along {0.8, 0.6}.
TEST(VehicleRoute, LosesSharpCornersAndIsCutIntoSteps) {
  const struct {
    const char* what;
    Points route;
    bool neverStuck;
    Points steps;
  } cases[] = {
      {"the end is left out", {{0, 0}, {3, 0}}, false, {{0, 0}, {1, 0}, {2, 0}}},
      {"or kept", {{0, 0}, {3, 0}}, true, {{0, 0}, {1, 0}, {2, 0}, {3, 0}}},
      {"steps carry over", {{0, 0}, {1.5f, 0}, {3.5f, 0}}, false, {{0, 0}, {1, 0}, {2, 0}, {3, 0}}},
      {"a right angle", {{0, 0}, {1.2f, 0}, {1.2f, 1.6f}}, false, {{0, 0}, {0.6f, 0.8f}}},
      {"37 degrees", {{0, 0}, {1, 0}, {2.2f, 0.9f}}, false, {{0, 0}, {1, 0}, {1.8f, 0.6f}}},
  };
  for (const auto& [what, route, neverStuck, expected] : cases) {
    SCOPED_TRACE(what);
    TestWorld field(PlainUnits());
    field.SetFeature(ClientFeatureType::TroopsGettingStuckInAbility, neverStuck);
    const Points steps = ToldCar(field.AddTroop("walker", {0, 0}), route).Steps();
    ASSERT_EQ(steps.size(), expected.size());
    for (size_t i = 0; i < steps.size(); ++i) {
      EXPECT_TRUE(IsNear(ToVector3(steps[i]), ToVector3(expected[i])));
    }
  }
}

TEST_F(VehicleTest, DrivesAtItsSpeedToTheLastStep) {
  TileEntity& entity = Car();
  ToldCar car(entity, {{10, 10}, {16, 10}});
  for (int i = 0; i < 5; ++i) car.Drive(0.1f);
  EXPECT_EQ(entity.CenterPosition(), (Vector3{12.5f, 10, 0}));
  // Velocity is the way covered by one drive, 5 * 0.1, not tiles a second.
  EXPECT_EQ(entity.Navigation()->velocity, (Vector3{0.5f, 0, 0}));
  EXPECT_EQ(entity.Position().Facing(), (Vector3{1, 0, 0}));
  // The view has its height in y, so the map's y comes last.
  EXPECT_EQ(car.GetProjectedViewPosition(0.05f), (Vector3{12.75f, 0, 10}));

  // The end at 16 is left out and 15 is the last step: nine drives come to 14.5, the tenth to 15.
  for (int i = 0; i < 4; ++i) car.Drive(0.1f);
  EXPECT_FALSE(car.HasReachedEndOfPath());
  car.Drive(0.1f);
  EXPECT_TRUE(car.HasReachedEndOfPath());
}

TEST_F(VehicleTest, ADriftingCarFacesTheBendBeforeItGetsThere) {
  TileEntity& entity = Car();
  ToldCar car(entity, {{10, 10}, {13, 10}, {21, 16}}, /*drift=*/4);
  car.Drive(0.2f);
  // Two tiles before the bend at 13, the car already faces along the second leg, {8, 6} / 10.
  EXPECT_EQ(entity.CenterPosition(), (Vector3{11, 10, 0}));
  EXPECT_TRUE(IsNear(entity.Position().Facing(), {0.8f, 0.6f, 0}, 1e-3f));
}

TEST_F(VehicleTest, CutsItsPathAndGoesOnFromThereWithoutNeedlessSearches) {
  ToldCar car(Car(), {{10, 10}, {20, 10}});
  car.SetTargetPosition({20, 10, 0});
  car.Drive(0.68f);  // 3.4 steps
  // At 13.4 the car is on its way to the step at 14, so the cut keeps that one. The appended leg
  // goes on from there, and its end at 15.25 is left out again.
  car.CutPathAtCurrent();
  EXPECT_EQ(car.Steps().back(), (Vector2{14, 10}));
  car.AppendTargetPosition({15.25f, 10, 0});
  EXPECT_EQ(car.Steps(), (Points{{11, 10}, {12, 10}, {13, 10}, {14, 10}, {15, 10}}));
  EXPECT_EQ(car.searches, 1);
}

TEST_F(VehicleTest, OnlyAModeThatIgnoresWallsDrivesThroughThem) {
  for (float y = 7; y <= 13; ++y) field.AddBuilding("brick", {14, y});
  for (const bool ignoreWalls : {false, true}) {
    config::TechniqueMode mode;
    mode.ignoreWalls = ignoreWalls;
    VehicleSubNavigationPathed car(Car());
    car.SetTechnique(&mode);
    car.SetTargetPosition({20, 10, 0});
    float widest = 0;
    // The wall reaches from y 7 to 14, so the nearest free rows have their middles at 6.5 and
    // 14.5, both 4 away from 10.5.
    for (const Vector2 step : car.GetPath(1)) widest = std::max(widest, std::abs(step.y - 10.5f));
    EXPECT_NEAR(widest, ignoreWalls ? 0 : 4, 0.2f);
  }
}

TEST_F(VehicleTest, AJetClimbsCruisesAndIsDownAtTheEnd) {
  TileEntity& entity = Car();
  VehicleSubNavigationAir jet(entity);
  jet.SetData(/*speed=*/10, /*flyHeight=*/3);
  jet.SetTargetPosition({20, 10, 0});
  std::vector<float> heights;
  while (!jet.TargetReached()) {
    jet.Drive(0.1f);
    heights.push_back(entity.CenterPosition().z);
  }
  // Of ten steps, the last two take less than the 0.3 s that the descent does.
  EXPECT_EQ(heights, (std::vector<float>{1, 2, 3, 3, 3, 3, 3, 2, 1}));
}

TEST_F(VehicleTest, ALegOfAbsurdLengthIsNotDriven) {
  config::CanvasVehicleFormTemplate form;
  form.ignoresBuildings = true;
  // 1e30 is beyond the range of an integer, 1e9 would need a billion steps, and NaN makes a test
  // such as length > limit false.
  for (const float x : {1e30f, 1e9f, std::numeric_limits<float>::quiet_NaN()}) {
    TileEntity& entity = Car();
    VehicleSubNavigationCanvas jet(entity, &form);
    jet.SetTargetPosition({x, 0, 0});
    jet.Drive(0.1f);
    EXPECT_TRUE(jet.HasReachedEndOfPath());
    EXPECT_EQ(entity.CenterPosition(), (Vector3{10, 10, 0}));
  }
}

TEST_F(VehicleTest, APathDoesNotGrowWithoutEnd) {
  VehicleSubNavigationAir jet(Car());
  for (int leg = 1; leg <= 50; ++leg) {
    // The first leg is about 990 tiles long and the other 49 are 2000 each, while a drive covers
    // next to nothing of them.
    jet.AppendTargetPosition({leg % 2 == 0 ? -1000.0f : 1000.0f, 0, 0});
    jet.Drive(0.1f);
  }
  EXPECT_LT(jet.GetPath(1).size(), 20000u);  // of 99000 tiles
}

TEST_F(VehicleTest, AFlyerLeansIntoItsTurnNoFasterThanItsRate) {
  TileEntity& entity = Car();
  field.Tick();
  entity.Position().FaceVector({-1, -1, 0});  // from -y: to its right
  // A fixed frame time limits the lean to 5 * 0.02 = 0.1 radians. The leaned up axis, projected on
  // the level right axis, gives its sine.
  field.host.frameTime = [] { return 0.02f; };
  const Quaternion level = LookRotation(SwapYZ(entity.Position().Facing()));
  const Vector3 up = Banking(5).Lean(entity, level) * kViewUp;
  EXPECT_NEAR(Dot(up, level * kViewRight), 0.0998f, 1e-4f);  // the sine of 0.1
}

}  // namespace
}  // namespace vorn
