/*
 * Casts rays at boxes and pushes a body, with results that can be worked out by hand.
 */
#include <gtest/gtest.h>

#include "engine/colliders/box_collider.h"
#include "engine/colliders/loose_body.h"
#include "engine/support/test_scene.h"

namespace vorn {
namespace {

TEST(BoxCollider, RaysHitTheNearestOnTheirLayers) {
  TestScene test;
  test.Make(R"(<object>
      <object name="far" position="0 0 20" scale="4" layer="3"><BoxCollider center="0 0 1"/></object>
      <object name="turned" position="0 0 10" rotation="0 45 0"><BoxCollider size="0.01 1 8"/></object>
      <object name="round the start"><BoxCollider/></object>
      <object name="inactive" position="0 0 2" active="false"><BoxCollider/></object>
      <object name="disabled" position="0 0 3"><BoxCollider enabled="false"/></object></object>)");
  const Ray ray{{0.4f, 0, 0}, kViewForward};
  const auto hits = CastRayThroughAll(ray);
  // The plate turned by 45 degrees is met at z = 10 + 0.4. The far box has its centre at 20 + 4 *
  // 1 = 24 and is 4 deep, so it begins at 22. A box that holds the start of the ray is no hit.
  ASSERT_EQ(hits.size(), 2);
  EXPECT_EQ(hits[0].collider->Object().name, "turned");
  EXPECT_NEAR(hits[0].point.z, 10.4f, 0.01f);
  EXPECT_NEAR(CastRay(ray, LayerMask::Only(3)).value().distance, 22, 0.001f);
  EXPECT_FALSE(CastRay(ray, {}, 10));
}

TEST(LooseBody, DriftsWhenPushedAndComesToRest) {
  TestScene test;
  SceneObject& object = test.Make(R"(<object><LooseBody drag="2"/></object>)");
  object.Get<LooseBody>()->Push({0, 0, 4});
  test.RunSeconds(10);
  // A speed of 4 that decays at 2 per second covers 4 / 2 = 2 in continuous time; moving frame by
  // frame carries it slightly further.
  EXPECT_NEAR(object.Position().z, 2.2f, 0.01f);
}

}  // namespace
}  // namespace vorn
