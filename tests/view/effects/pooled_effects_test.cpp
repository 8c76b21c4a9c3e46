// How effects end, and what is left of them for their next user.

#include <gtest/gtest.h>

#include "engine/motion/animator.h"
#include "engine/particles/particles.h"
#include "engine/support/test_scene.h"
#include "view/effects/attachment.h"
#include "view/effects/vfx_fade_out.h"

namespace vorn {
namespace {

// TestScene is a base, so its helpers can be called directly and the scene exists before the
// members below are made.
struct PooledEffects : testing::Test, TestScene {
  // With a single copy, taking it again succeeds only if the last user's copy has really come
  // back, and what is taken is the same object.
  Pool& PoolOfOne(std::string xml) {
    Pool& pool = Pool::Create(&WriteTemplate(std::move(xml)).Root(), &world);
    pool.Allocate(1);
    return pool;
  }
  static SceneObject& Take(Pool& pool) {
    PooledObject* copy = pool.Get();
    // The exception makes the test fail here instead of going on with a null copy.
    if (!copy) throw std::runtime_error("It hasn't come back.");
    copy->Object().SetActive(true);
    return copy->Object();
  }

  // Parent of the pooled copies, so switching it off hides them all together.
  SceneObject& world = SceneObject::Create("world");
  // After the fade begins, the last particles die within 0.3 seconds, well before the object
  // itself goes back at 0.95.
  static constexpr const char* kSmoke =
      R"(<particles loops="true" rate="10" life="0.3"><VFXFadeOut destroyInSecs="0.95"/></particles>)";
};

TEST_F(PooledEffects, FadeComeBackAndEmitAgain) {
  Pool& pool = PoolOfOne(kSmoke);
  for (int use = 0; use < 2; ++use) {
    SceneObject& smoke = Take(pool);
    RunSeconds(1);
    EXPECT_GT(smoke.Get<Particles>()->LiveCount(), 0u) << use;

    VFXFadeOut::FadeOrDestroy(&smoke);
    RunSeconds(0.5f);
    EXPECT_EQ(smoke.Get<Particles>()->LiveCount(), 0u);
    EXPECT_EQ(pool.NumInstancesLeft(), 0u);
    // Half a second has passed, so the copy is due in another 0.45. If this call started the time
    // again, it would come back at 1.45 and the check after 1.0 would fail.
    VFXFadeOut::FadeOrDestroy(&smoke);  // doesn't put it off
    RunSeconds(0.5f);
    EXPECT_EQ(pool.NumInstancesLeft(), 1u);
  }
}

TEST_F(PooledEffects, ComeBackWhenTheirWorldWasHiddenMeanwhile) {
  Pool& pool = PoolOfOne(kSmoke);
  VFXFadeOut::FadeOrDestroy(&Take(pool));
  // Hiding the world interrupts the fade. The copy must be returned all the same, or the next Take
  // throws.
  world.SetActive(false);
  world.SetActive(true);
  RunSeconds(1);

  SceneObject& smoke = Take(pool);
  world.SetActive(false);
  VFXFadeOut::FadeOrDestroy(&smoke);
  // No time has run: in a hidden world there is no fade to wait for, so the copy goes back at
  // once.
  EXPECT_EQ(pool.NumInstancesLeft(), 1u);
}

TEST_F(PooledEffects, ATimeLimitHoldsForEachUseOrForOne) {
  Pool& flashes = PoolOfOne(R"(<object><VFXAutoReleaser destroyInSecs="0.25"/></object>)");
  Pool& trails = PoolOfOne("<object/>");
  VFXAutoReleaser::ReleaseAfter(Take(trails), 0.25f);
  // The flash has its limit in the template and ends in both rounds. The trail got its limit from
  // one call, so in the second round, after being taken again, it stays out.
  for (const size_t trailsBack : {1, 0}) {
    Take(flashes);
    RunFrames(2);
    EXPECT_EQ(flashes.NumInstancesLeft(), 0u);
    RunFrames(20);
    EXPECT_EQ(flashes.NumInstancesLeft(), 1u);
    EXPECT_EQ(trails.NumInstancesLeft(), trailsBack);
    if (trailsBack) Take(trails);
  }
}

TEST_F(PooledEffects, HandlesAndAttachmentsEndWithEitherSidesUse) {
  Pool& troops = PoolOfOne(R"(<object><object id="muzzle"/></object>)");
  Pool& effects = PoolOfOne("<object/>");
  for (const bool troopGoes : {true, false}) {
    SceneObject &troop = Take(troops), &effect = Take(effects);
    const PooledHandle muzzle = troop.FindChild("muzzle"), held = &effect;
    Attachment::AttachTo(effect, muzzle);
    troop.SetPosition({1, 0, 0});
    RunFrames();
    EXPECT_EQ(effect.Position().x, 1);

    VFXFadeOut::FadeOrDestroy(troopGoes ? &troop : &effect);
    // Takes the same object for its next use. Handles from the last use must read null even though
    // the object is alive and active again.
    Take(troopGoes ? troops : effects);
    EXPECT_EQ(muzzle.Get() == nullptr, troopGoes);
    EXPECT_EQ(held.Get() == nullptr, !troopGoes);
    troop.SetPosition({2, 0, 0});
    RunFrames();
    // The troop went on to 2. The effect stays at 1 whichever side ended, so a new use doesn't
    // inherit the old attachment.
    EXPECT_EQ(effect.Position().x, 1);

    for (SceneObject* object : {&troop, &effect}) VFXFadeOut::FadeOrDestroy(object);
  }
}

TEST_F(PooledEffects, AStatesEffectFollowsItsSocketAndEndsWithTheStateOrItsTime) {
  Write("puff.xml", R"(<object name="puff"/>)");
  for (const std::string releaseOnExit : {"false", "true"}) {
    SceneObject& model = Make(R"(<object><object><object id="hand" position="0 1 0"/></object>
      <Animator><controller><layer><state name="cast">
        <SpawnVFX vfxPrefabResource="puff" socketName="hand" releaseTime="0.5" releaseOnExit=")" +
                              releaseOnExit + R"("/>
      </state></layer></controller></Animator></object>)");
    RunFrames();
    model.SetPosition({3, 0, 0});
    RunFrames();
    const Handle<SceneObject> puff = scene.FindObject("puff");
    ASSERT_TRUE(puff);
    // The hand is 1 above the model, and the model has moved to x = 3 since the puff appeared.
    EXPECT_EQ(puff->Position(), (Vector3{3, 1, 0}));
    RunSeconds(1);
    // With releaseOnExit the release time of 0.5 is not applied and the puff lasts as long as the
    // state; without it, the puff is gone by now.
    EXPECT_EQ(puff != nullptr, releaseOnExit == "true");
    model.Destroy();
    RunSeconds(1);
    EXPECT_FALSE(puff);
  }
}

}  // namespace
}  // namespace vorn
