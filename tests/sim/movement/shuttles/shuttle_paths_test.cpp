/*
 * Checks the geometry of shuttle flights without a battle: how authored points are fitted between
 * two places, how a shuttle tilts along them, and how a preview plays them. The preview asks its
 * provider for path and duration, and the provider reads them from a canvas layout chosen by id.
 */
#include "sim/movement/shuttles/shuttle_paths.h"

#include <gtest/gtest.h>

#include "sim/movement/shuttles/path_description.h"
#include "sim/support/test_world.h"

namespace vorn {
namespace {

// Each axis is scaled by itself. The authored x runs from 1 to 5 and the wanted one from 10 to 18,
// so 2 becomes 10 + 1 * 2 = 12. The height has no span to scale by and stays at 1. In the second
// call the middle point keeps its authored offset (1, 3, 7) from the start, and only the last one
// is moved to the end.
TEST(ShuttlePaths, AnAuthoredPathIsFittedAxisByAxis) {
  // It ends at the height at which it began.
  const config::Vector3f authored[] = {{1, 0, 2}, {2, 3, 9}, {5, 4, 2}};
  EXPECT_EQ(ShuttlePaths::PrepareCutoverPath(authored, {10, 10, 1}, {18, 2, 1}),
            (std::vector<Vector3>{{10, 10, 1}, {12, 4, 1}, {18, 2, 1}}));
  EXPECT_EQ(ShuttlePaths::PrepareCutoverPath(authored, {10, 10, 1}, {18, 2, 1}, 2),
            (std::vector<Vector3>{{10, 10, 1}, {11, 13, 8}, {18, 2, 1}}));
}

TEST(ShuttlePaths, AShuttleLeansIntoItsCurveAndIsLevelBeforeTheEnd) {
  const GameFeatures tunables;
  const Vector3 climbingLeft[] = {{0, 0, 0}, {10, 0, 5}, {10, 10, 10}};
  const Quaternion inTheCurve = ShuttlePaths::GetPathOrientation(tunables, climbingLeft, 0.3f);
  EXPECT_GT((inTheCurve * kViewForward).y, 0.1);
  EXPECT_GT((inTheCurve * kViewRight).y, 0.05);  // the outer wing is up
  const Quaternion atTheEnd = ShuttlePaths::GetPathOrientation(tunables, climbingLeft, 0.92f);
  EXPECT_LT(Distance(atTheEnd * kViewUp, kViewUp), 1e-5);
}

TEST(PathDescription, LoopsThePathOfAZoneAroundItsCentre) {
  const TestHost game(R"(canvasLayouts { id: "strip"
    landingZones { bounds { min { x: 10 y: 3 } size { x: 4 y: 2 } }
                   launch { positions {} positions { x: 10 } } } })");
  auto owned = std::make_unique<ShuttleLandingZonePathProvider>(*game.data);
  // The reference stays good after the move below, as the preview then owns the same object.
  ShuttleLandingZonePathProvider& provider = *owned;
  PathDescription preview(std::move(owned), game.features);
  EXPECT_EQ(provider.GetPath(), nullptr);  // no layout has been named

  provider.canvasLayoutConfigId = "strip";
  // With a run of 2.5 seconds, 6 seconds are two runs and 1 second, a ratio of 0.4. That is 4 of
  // the 10 along x, from the centre at 12 to 16. The y of the world, 4, is the z of the view.
  preview.Update(6);
  EXPECT_EQ(provider.landingPathTemplateId, "12,4 4x2");
  EXPECT_NEAR(preview.ratio, 0.4, 1e-5);
  EXPECT_LT(Distance(preview.Shuttle().position, {16, 0, 4}), 1e-3);
  EXPECT_NEAR(Angle(preview.Shuttle().rotation * kViewForward, kViewForward), 90.0 / 4, 0.1);

  provider.editMode = ShuttleLandingZonePathProvider::EditMode::HoldingToLand;  // not authored
  preview.Update(1);
  EXPECT_EQ(provider.GetLandingTime(), 2.5);
  EXPECT_LT(Distance(preview.Shuttle().position, {16, 0, 4}), 1e-3);
}

TEST(PathDescription, HomeFlightsCountFromTheHangar) {
  const TestHost game(R"(canvasLayouts { id: "port"
    setBuildingPositions { upgradePath_id: "castle" x: 1 }
    setBuildingPositions { upgradePath_id: "hangar" x: 3 y: 7 } })");
  HomeCanvasReturnPathProvider provider(*game.data);
  EXPECT_EQ(provider.GetLandingTime(), 3);
  EXPECT_EQ(provider.canvasLayoutConfigId, "valley");
  provider.canvasLayoutConfigId = "port";
  EXPECT_EQ(provider.Origin(), (Vector3{3, 7, 0}));
}

}  // namespace
}  // namespace vorn
