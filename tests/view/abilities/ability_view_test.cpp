/*
 * Checks what a battle shows and sounds for its abilities: beams, looping shots, projectiles and
 * effects that play once. The fixture pauses the battle and raises the caster's ability events by
 * hand, so that only the view reacts and time passes without ticks. The last test does the
 * opposite: it lets a battle run for 500 ticks, follows its projectiles, then pauses it and looks
 * for effects that have not gone back to their pool.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <set>

#include "content/pools/pool.h"
#include "content/sound/sound.h"
#include "engine/audio/audio.h"
#include "engine/drawing/renderers/ribbons.h"
#include "records/config/game.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/combat/entity_projectile.h"
#include "view/effects/beam_effects.h"
#include "view/effects/vfx_behaviours.h"
#include "view/effects/vfx_fade_out.h"
#include "view/effects/vfx_nodes.h"
#include "view/projectiles/projectile_view_component.h"
#include "view/support/world_scene.h"

namespace vorn {
namespace {

// The big battle before its first tick, with two troops of the defender's in a corner.
struct AbilityView : testing::Test, WorldScene {
  AbilityView()
      : WorldScene({.moreConfig = R"(
      abilities { id: "rattle" soundKey: "rattle_loop" postCastTimes: [1, 1] }
      abilities { id: "scattered" beamTemplate_id: "gold-beam" vfxNode: VFXNodeType_LeftHand
                  tags: AbilityTag_SpawnAnyDir spawnDistance: 1 })"}) {
    ShowBattle("big");
    // From here on RunSeconds moves the view alone. A running battle would have its own troops
    // cast and add beams.
    View().debugPaused = true;
    caster = &AddEntity(Data().GetTroopById("lum-beacon-1"), {2, 2});
    target = &AddEntity(Data().GetTroopById("lum-vanguard-1"), {2, 6});
    cast = &CastData::Create(*caster, target, target->CenterPosition());
    RunSeconds(2);
  }

  // Raises the event of a finished cast directly, without the simulation having cast anything.
  // Each call uses the same cast data, from caster to target.
  void Land(std::string_view id) {
    caster->Abilities().casted.Raise(*Data().GetAbilityById(id), *cast);
  }
  std::vector<TavrinBeamEffect*> Beams() const {
    return Scene::Current().FindAll<TavrinBeamEffect>();
  }

  TileEntity *caster = nullptr, *target = nullptr;
  CastData* cast = nullptr;
};

TEST_F(AbilityView, ABeamGoesFromMuzzleToChestAndEndsAfterTheLastCast) {
  Land("beacon-ray");
  ASSERT_EQ(Beams().size(), 1u);
  TavrinBeamEffect* beam = Beams()[0];
  const std::vector<Vector3>& ends = beam->Object().Get<LineRenderer>()->points;
  EXPECT_EQ(ends[0], FindEntityNode(caster, config::VFXNodeType::ProjectileSpawn)->Position());
  // Tile {2, 6} is x 2 and z 6 in the scene, with the height in between.
  EXPECT_EQ(ends[1], (Vector3{2, GetProjectileTargetHeight(&target->Template()), 6}));

  for (int again = 0; again < 3; ++again) {
    RunSeconds(0.2f);
    Land("beacon-ray");
    // Comparing pointers shows that a repeated cast prolongs the same beam instead of adding one.
    // The casts come 0.2 seconds apart, and the beam is gone 0.5 seconds after the last.
    EXPECT_EQ(Beams(), std::vector{beam});
  }
  RunSeconds(0.5f);
  EXPECT_TRUE(Beams().empty());

  Land("beacon-ray");
  // A cancelled cast and a released caster both end the beam at once, with no frame in between.
  caster->Abilities().onCancelCast.Raise(*Data().GetAbilityById("beacon-ray"));
  EXPECT_TRUE(Beams().empty());
  Land("beacon-ray");
  View().FindView(caster)->Release();
  EXPECT_TRUE(Beams().empty());
}

TEST_F(AbilityView, ABeamWithoutANodeDrawsNothingFromTheBattlesChance) {
  // The view must not draw from the battle's random numbers: an additional draw there would shift
  // those that the simulation takes later. The beam's own scatter therefore has to leave this
  // count unchanged.
  const uint32_t draws = World().Random("test").DrawCount();
  Land("scattered");
  RunFrames(3);
  EXPECT_EQ(Beams().size(), 1u);
  EXPECT_EQ(World().Random("test").DrawCount(), draws);
}

TEST_F(AbilityView, ALoopSoundsUntilShortlyAfterTheLastShotExpected) {
  Write("rattle.xml",
        R"(<sounds><event name="rattle_loop" clip="audio/battle/shot" loop="true"/></sounds>)");
  Service<Sound>().SetSfxEnabled(true);
  Audio& audio = Service<Audio>();
  audio.AddBank(Service<Assets>().Load<SoundBank>("rattle"));
  const auto fire = [&] {
    caster->Abilities().onStartCast.Raise(*Data().GetAbilityById("rattle"), *cast);
  };

  // The three shots are 0.35 seconds apart. The loop bridges the gaps after the first two and has
  // stopped that long after the third.
  for (const bool soundsAfterwards : {true, true, false}) {
    fire();
    RunSeconds(0.35f);
    EXPECT_EQ(audio.IsActive("rattle_loop"), soundsAfterwards);
  }
  fire();
  // Releasing the caster has to stop the loop too, even straight after a shot.
  View().FindView(caster)->Release();
  RunFrames(2);
  EXPECT_FALSE(audio.IsActive("rattle_loop"));
}

// A pool never grows: one effect that stays out is missing for the rest of the battle.
TEST(BattleEffects, ShotsFlyAndAllThatPlaysOnceComesBack) {
  WorldScene scene;
  scene.ShowBattle("big");
  // Gets the battle to its 500 ticks in fewer frames.
  scene.View().AddTickRateMultiplier(TickRateModifier::FastForward, 3);
  std::set<std::string> shots;
  std::set<const EntityProjectile*> seen;  // in its first frame each is at its muzzle
  scene.RunUntil([&] {
    for (const EntityView* view : scene.View().EntityViews()) {
      if (!view->FindViewComponent<ProjectileViewComponent>()) continue;
      const EntityProjectile& shot = *EntityProjectile::Of(*view->Entity());
      shots.insert(shot.ProjTemplate().id);
      // The insert stands first so that it runs for each shot in each frame. A shot is measured
      // only if it was seen before, has at most 0.1 seconds left and has not been removed.
      if (seen.insert(&shot).second || shot.TimeToTarget() > 0.1f || view->Entity()->IsRemoved())
        continue;
      // In its last tick. The fastest flies 1.8 tiles in one, and a rocket doesn't follow.
      const Vector3 off = SwapYZ(view->ModelObject().Position()) - shot.targetPosition;
      // After SwapYZ, x and y span the ground, so a difference in height does not count. Those
      // with a flight path may be up to 6 tiles off, the others 2.5.
      EXPECT_LT(std::hypot(off.x, off.y), shot.ProjTemplate().flightPath() ? 6 : 2.5f)
          << shot.ProjTemplate().id;
    }
    return scene.World().TickNumber() >= 500;
  });
  // Makes sure that the check above has really met several kinds of projectile.
  EXPECT_GE(shots.size(), 6u);

  // With the battle paused no new effects start, and those under way have three seconds to finish.
  scene.View().debugPaused = true;
  scene.RunSeconds(3);
  for (const PooledObject* copy : Scene::Current().FindAll<PooledObject>()) {
    const SceneObject& object = copy->Object();
    // Projectiles are left out, as the pause may have caught them in flight.
    const bool isEffect = object.Get<VFXResetter>() && !object.Get<ProjectileViewComponent>();
    // What is left is that which lasts: flames, smoke and trails.
    EXPECT_TRUE(!isEffect || object.Get<VFXFadeOut>()) << object.Path();
  }
}

}  // namespace
}  // namespace vorn
