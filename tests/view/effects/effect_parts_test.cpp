// What models and effects are built from.

#include <gtest/gtest.h>

#include "content/device/vorn_device.h"
#include "engine/colliders/loose_body.h"
#include "engine/drawing/renderers/ribbons.h"
#include "engine/drawing/renderers/skinned_renderer.h"
#include "engine/drawing/textures/texture.h"
#include "records/config/game.h"
#include "session/support/session_scene.h"
#include "view/effects/material_utils.h"
#include "view/effects/mesh_baker.h"
#include "view/effects/random_motion.h"
#include "view/effects/render_queue.h"
#include "view/effects/vfx_nodes.h"
#include "view/effects/world_view_filter.h"

namespace vorn {
namespace {

// The XML lists muzzle2 before the deeper muzzle, yet muzzle is taken first, so the turn doesn't
// follow the order in the tree.
TEST(EffectNodes, AreTakenInTurnAndAWeaponAddsItsOwn) {
  SessionScene scene;
  using config::VFXNodeType;
  VFXNodeHolder& nodes = *scene
                              .Make(R"(<object><VFXNodeHolder/>
      <object id="muzzle2"/><object id="arm"><object id="muzzle"/></object></object>)")
                              .Get<VFXNodeHolder>();
  SceneObject& weapon = scene.Make(R"(<object><VFXNodeHolder/><object id="muzzle3"/></object>)");
  // The shot number wraps around the nodes of the type: with two of them shots 0 to 3 give first,
  // second, first, second; with three, shot 3 is back at the first. The result is used without a
  // null check, so the type needs at least one node.
  const auto muzzles = [&] {
    std::string names;
    for (int shot = 0; shot < 4; ++shot) {
      names += nodes.GetNodeOfType(VFXNodeType::ProjectileSpawn, shot)->name + " ";
    }
    return names;
  };
  EXPECT_EQ(muzzles(), "muzzle muzzle2 muzzle muzzle2 ");
  // Adding the same holder again must not list its nodes twice, or muzzle3 would come up two times
  // in a round.
  for (int twice = 0; twice < 2; ++twice) nodes.AggregateHolder(*weapon.Get<VFXNodeHolder>());
  EXPECT_EQ(muzzles(), "muzzle muzzle2 muzzle3 muzzle ");
  // The weapon isn't taken out of the holder by hand; its nodes have to drop out when it is
  // destroyed.
  weapon.DestroyNow();
  EXPECT_EQ(muzzles(), "muzzle muzzle2 muzzle muzzle2 ");
  EXPECT_EQ(nodes.GetNodeOfType(VFXNodeType::VehicleRam, VFXNodeHolder::kAnyNode), nullptr);
}

TEST(WorldViewFilter, LetsABurstThroughAndThenOneInTenTicks) {
  SessionScene scene({.editConfig = [](config::GameConfig& config) {
    // The largest score sets the size of the first burst: 0 lets one trigger through and 25 lets
    // three. Both settings then pass at ticks 6 and 16.
    config.battleConfig->lowLodViewFilterMaxScore = 0;
    config.battleConfig->highLodViewFilterMaxScore = 25;
  }});
  WorldViewFilter filter;
  for (const auto& [isLow, expected] :
       {std::pair(true, "100000100000000010"), std::pair(false, "111000100000000010")}) {
    Service<VornDevice>().isLowPerformance = isLow;
    // Without this the second device would start with the score that the first one left behind.
    filter.Reset();
    std::string passed;
    // The first attempt comes before any Tick, so the character at index n tells what happened
    // after n ticks.
    for (int tick = 0; tick < 18; ++tick, filter.Tick()) {
      passed += std::to_string(filter.TryTrigger(WorldVFXType::Attacked));
    }
    EXPECT_EQ(passed, expected);
    // The last attack was held back, but that must not block an effect of another type.
    EXPECT_TRUE(filter.CanTrigger(WorldVFXType::StartCast));
  }
}

TEST(VFXBeamEffect, StopsAtWhatItHitsPushesThatAndJittersWhileSpawned) {
  TestScene scene;
  SceneObject& beam = scene.Make(R"(<object><VFXDummyEvent/><object id="rayImpact"/>
      <VFXBeamEffect maxBeamLength="25" points="2" amplitude="1"/></object>)");
  scene.RunFrames(2);
  // Kept as a reference, so the later checks see the list as the beam has redrawn it.
  const std::vector<Vector3>& points = beam.Get<LineRenderer>()->points;
  ASSERT_EQ(points.size(), 5u);
  // Five points along 25 units make four stretches of 25 / 4 = 6.25. Only x shows the jitter here;
  // z stays exact.
  EXPECT_EQ(points[1].z, 6.25f);
  EXPECT_NE(points[1].x, 0);

  const SceneObject& crate =
      scene.Make(R"(<object position="0 0 7.5"><BoxCollider/><LooseBody/></object>)");
  scene.RunFrames();
  // The crate's centre is at 7.5, and the beam now ends at 6.5. The shorter beam needs no more
  // than its two end points.
  EXPECT_EQ(points.size(), 2u);
  EXPECT_NEAR(beam.FindChild("rayImpact")->Position().z, 6.5f, 0.01f);
  EXPECT_GT(crate.Get<LooseBody>()->velocity.z, 0);
}

TEST(VFXBeamEffect, ShowsItsPicturesInTurnAndRepeatsThemByItsLength) {
  SessionScene scene;
  const SceneObject& beam = scene.Make(R"(<object><VFXDummyEvent/>
      <VFXBeamEffect maxBeamLength="25" beamScale="2" frameStep="0.2"
                     beamFrames="effects/sprites_sheet, ui/scripts/art_sheet"/></object>)");
  // Starts the samples in the middle of a step of 0.2 seconds. They fall at about 0.1, 0.31 and
  // 0.52, which is in the first, second and third step, and the third wraps round to the first
  // picture.
  scene.RunSeconds(0.1f);
  const Material& material = *beam.Get<LineRenderer>()->SharedMaterial();
  EXPECT_EQ(material.TextureScale(kMainTexture), (Vector2{5, 1}));
  for (const std::string picture :
       {"effects/sprites_sheet", "ui/scripts/art_sheet", "effects/sprites_sheet"}) {
    EXPECT_EQ(material.GetTexture(kMainTexture)->Name(), picture);
    scene.RunSeconds(0.21f);
  }
}

TEST(EffectTiming, WhatIsHeldBackComesAfterItsDelay) {
  SessionScene scene;
  // Set before the host is made. The smoke is looked at after 2.8 and 3.2 seconds, on either side
  // of this delay.
  scene.client.tunables.Canvas_VFXDelay = 3;
  scene.Write("late.xml", "<object/>");
  const SceneObject& host = scene.Make(R"(<object>
      <CanvasVFXDelay delayVFX="smoke"/><object id="smoke"/>
      <SpawnOnStart objectToSpawn="late"/></object>)");
  scene.RunSeconds(2.8f);
  EXPECT_FALSE(host.FindChild("smoke")->IsActive());
  scene.RunSeconds(0.4f);
  EXPECT_TRUE(host.FindChild("smoke")->IsActive());
  // The smoke is the one child so far. The spawned object has a longer wait of its own and is
  // there by 10.2 seconds.
  EXPECT_EQ(host.Children().size(), 1u);
  scene.RunSeconds(7);
  EXPECT_EQ(host.Children().size(), 2u);
}

TEST(RenderQueueModifier, KeepsAModelBeforeOrBehindItsWidget) {
  SessionScene scene;
  const SceneObject& panel = scene.Make(R"(<panel>
      <sprite id="plate" depth="4"/>
      <object><RenderQueueModifier target="plate"/></object>
      <object><RenderQueueModifier target="plate" type="back"/></object></panel>)");
  auto* plate = panel.FindChild("plate")->Get<Widget>();
  // The second depth shows that the slots follow a widget that changes later: 4 gives 5 and 3,
  // then 9 gives 10 and 8.
  for (const int32_t depth : {4, 9}) {
    plate->SetDepth(depth);
    scene.RunFrames();
    const auto slots = panel.GetAllInChildren<RenderQueueModifier>();
    EXPECT_EQ(slots.at(0)->Depth(), depth + 1);
    EXPECT_EQ(slots.at(1)->Depth(), depth - 1);
  }
}

TEST(RandomMotion, DriftsNearItsRestAndComesBackToItExactly) {
  TestScene scene;
  SceneObject& floater =
      scene.Make(R"(<object position="1 5 1" rotation="0 90 0"><RandomMotion/></object>)");
  RandomMotion& motion = *floater.Get<RandomMotion>();
  const Quaternion rest = floater.Rotation();
  scene.RunSeconds(20);
  // Switched off while it is away from its rest. If switching on took the present pose for the new
  // rest, the exact comparison at the end would fail.
  motion.SetEnabled(false);
  motion.EnableMotion();  // keeps the rest
  scene.RunSeconds(20);
  // The drift is about a point one unit below the rest, hence 4 and not 5.
  EXPECT_LT(Distance(floater.Position(), {1, 4, 1}), 0.7f);

  // The way back takes one second, after which the component switches itself off. The position
  // must then match exactly, with no remainder of the drift.
  motion.DisableMotion(1);
  scene.RunSeconds(1.2f);
  EXPECT_FALSE(motion.IsEnabled());
  EXPECT_EQ(floater.Position(), (Vector3{1, 5, 1}));
  EXPECT_NEAR(Dot(floater.Rotation(), rest), 1, 1e-5f);
}

TEST(MaterialUtils, ReplacesTheLookOfOneModelAndPutsItBack) {
  SessionScene scene;
  SceneObject& model =
      scene.Make(R"(<model><block/><model active="false"><block/></model></model>)");
  // Belongs to the inactive inner model, so the test also shows that saving and replacing reach
  // parts that are switched off.
  const MeshRenderer& hidden = *model.Children()[0]->Get<MeshRenderer>();
  const Material* plain = hidden.SharedMaterial();
  const MaterialUtils::SavedMaterials saved = MaterialUtils::GetMaterials(model);

  MaterialUtils::SetRemoteShader(&model);
  EXPECT_EQ(hidden.SharedMaterial()->shader->Name(), "shaders/hologram");
  // The new look is a material of its own. Changing the shared one instead would alter other
  // models that use it.
  EXPECT_EQ(plain->shader->Name(), "shaders/lit");
  MaterialUtils::SetMaterials(saved);
  EXPECT_EQ(hidden.SharedMaterial(), plain);
}

TEST(MeshBaker, MergedSkinsMoveAsTheirSourcesWould) {
  SessionScene scene;
  const auto make = [&](std::string attributes) {
    return &scene.Make("<skin " + attributes + R"(>
        <object id="arm" position="0 1 0"/><block/><cone bone="arm"/></skin>)");
  };
  // Two of the three share a material and the other is unlit. Skins are merged by material, which
  // makes two results, with the first and third source in the first.
  const std::array sources{make(R"(position="3 0 0")"), make(R"(material="materials/unlit")"),
                           make(R"(rotation="0 40 0" scale="2")")};
  const std::vector<SceneObject*> merged = MeshBaker().Bake(sources);
  ASSERT_EQ(merged.size(), 2u);

  // The sources move after the bake, so the merged skin has to follow their bones and not keep the
  // pose it was baked in. Turning the arm moves the cone but not the block.
  sources[0]->SetPosition({0, 0, 4});
  sources[2]->FindChild("arm")->SetLocalRotation(Euler(30, 0, 0));
  MeshData expected;
  // The order has to be that of the bake, since indices and positions are compared one by one. The
  // sources no longer draw but still give their pose.
  for (const SceneObject* source : {sources[0], sources[2]}) {
    EXPECT_FALSE(source->Get<SkinnedRenderer>()->IsEnabled());
    expected.Append(source->Get<SkinnedRenderer>()->BakedPose(), source->LocalToWorld());
  }
  // Compared without a transform of its own, so the merged vertices have to be in world space
  // already.
  const Mesh& actual = merged[0]->Get<SkinnedRenderer>()->BakedPose();
  ASSERT_EQ(actual.indices, expected.indices);
  for (size_t i = 0; i < expected.positions.size(); ++i) {
    ASSERT_LT(Distance(actual.positions[i], expected.positions[i]), 1e-4f) << i;
  }
}

}  // namespace
}  // namespace vorn
