/*
 * Flies a model along the straight, parabolic and rocket paths and compares its place with values
 * worked out by hand. Paths hold start and target, while each Tick() gets the total time and the
 * time flown and moves the model. At() wraps this for a flight of 2 seconds, so tests can speak in
 * shares of the way.
 */
#include "view/projectiles/projectile_path.h"

#include <gtest/gtest.h>

#include <functional>

#include "engine/support/test_scene.h"
#include "records/config/combat.h"

namespace vorn {
namespace {

struct ProjectilePaths : testing::Test, TestScene {
  static config::FlightPathRocket Rocket(float rise, float drop, float variance) {
    config::FlightPathRocket rocket;
    rocket.riseDistance = rise, rocket.dropDistance = drop, rocket.variance = variance;
    return rocket;
  }
  Vector3 At(ProjectilePath& path, float share) {
    path.Tick(model, 2, 2 * share);
    return model.Position();
  }

  // The TestScene base is constructed before this member, so there is a scene to create the model
  // in.
  SceneObject& model = SceneObject::Create("shot");
};

TEST_F(ProjectilePaths, AllGoFromMuzzleToTargetHoweverOddTheShot) {
  using Path = std::unique_ptr<ProjectilePath>;
  const std::function<Path(Vector3, Vector3)> kinds[] = {
      [](Vector3 a, Vector3 b) { return std::make_unique<ProjectilePathStraight>(a, b); },
      [](Vector3 a, Vector3 b) { return std::make_unique<ProjectilePathParabolic>(a, b, 6); },
      [](Vector3 a, Vector3 b) {
        return std::make_unique<ProjectilePathRocket>(a, b, Rocket(1, 2, 0.3f), 4);
      },
      [](Vector3 a, Vector3 b) {
        return std::make_unique<ProjectilePathRocket>(a, b, Rocket(0, 0, 0), 4);
      }};
  const Vector3 start{1, 2, 3};
  for (const auto& make : kinds) {
    // The odd targets are one straight below the start and the start itself, where there is no
    // direction to fly in.
    for (const Vector3 end : {Vector3{8, 0, -2}, Vector3{1, 0, 3}, start}) {
      for (const float total : {1.0f, 0.0f}) {
        SCOPED_TRACE(testing::Message() << &make - kinds << " to x " << end.x << " in " << total);
        const Path path = make(start, end);
        path->Tick(model, total, 0);
        // With a total time of 0 the shot has to be at its target from the first tick.
        EXPECT_LT(Distance(model.Position(), total > 0 ? start : end), 1e-4f);
        // Runs to 1.28, past the total of 1, so the model must also stay at the target after it
        // has arrived.
        for (float flown = 0; flown < 1.3f; flown += 0.04f) {
          path->Tick(model, total, flown);
          ASSERT_LT(Magnitude(model.Position()), 20);  // nor is it NaN
          ASSERT_NEAR(Dot(model.Rotation(), model.Rotation()), 1, 1e-3f);
        }
        EXPECT_LT(Distance(model.Position(), end), 1e-4f);
      }
    }
  }
}

TEST_F(ProjectilePaths, AStraightOneKeepsItsPaceFliesTailUpAndHomesIn) {
  ProjectilePathStraight path({}, {10, 0, 0});
  for (const float share : {0.1f, 0.13f, 0.5f}) EXPECT_NEAR(At(path, share).x, 10 * share, 1e-4f);
  EXPECT_LT(Distance(model.Rotation() * kViewUp, {-1, 0, 0}), 1e-4f);
  EXPECT_NEAR(At(path, 0.45f).x, 5, 1e-4f) << "it never flies backwards";

  // The shot is at {5, 0, 0} with half its time left. At 0.75 half of that rest has passed, so it
  // is midway to the new target, at z = 5.
  path.UpdateTargetPosition({5, 0, 10});
  EXPECT_LT(Distance(At(path, 0.75f), {5, 0, 5}), 1e-4f);
}

TEST_F(ProjectilePaths, ArcsAreAsHighAsTheyAreTold) {
  ProjectilePathParabolic level({}, {10, 0, 0}, 4);
  // The arc over 10 with height 4 is y = -0.16x² + 1.6x, which gives 2.56 at x = 2 and 4 at x = 5.
  EXPECT_NEAR(At(level, 0.2f).y, -0.16f * 2 * 2 + 1.6f * 2, 1e-4f);
  EXPECT_LT(Distance(At(level, 0.5f), {5, 4, 0}), 1e-4f);

  // Straight down there is no arc: halfway from 2 to 0 the height is plainly 1.
  ProjectilePathParabolic upright({0, 2, 0}, {}, 4);
  EXPECT_NEAR(At(upright, 0.5f).y, 1, 1e-4f);

  ProjectilePathRocket far({}, {10, 0, 0}, Rocket(2, 2, 0), 4);
  EXPECT_NEAR(At(far, 0.1f).y, 2, 1e-4f);
  EXPECT_NEAR(At(far, 0.5f).y, 4, 1e-4f);
  // Rise and drop make 4 together, but the target is only 2 away. The height in the middle is
  // halved too, 2 instead of 4.
  ProjectilePathRocket near({}, {2, 0, 0}, Rocket(2, 2, 0), 4);
  EXPECT_NEAR(At(near, 0.5f).y, 2, 1e-4f);
}

}  // namespace
}  // namespace vorn
