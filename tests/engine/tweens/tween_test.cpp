/*
 * Checks easing curves, tweens started from code and tweener components by running a scene frame
 * by frame and comparing the values reached. A frame lasts 0.1 s of game time, from which the
 * expected courses follow. Tweens write straight into fields or through setters, while tweeners
 * sit on scene objects and are set up from XML or by Begin.
 */
#include "engine/tweens/tween.h"

#include <gtest/gtest.h>

#include "engine/support/test_scene.h"
#include "engine/tweens/tweeners.h"

namespace vorn {
namespace {

struct Gauge : Tracked {
  float level = 0;
  int32_t count = 0;
};

// Offers a setting named alpha, which is what TweenAlpha looks for on its object, and counts the
// changes it is told of.
struct Veil : Component {
  void Declare(Settings& settings) override { settings.Add("alpha", alpha); }
  void OnSettingsChanged() override { ++changes; }
  float alpha = 1;
  int changes = 0;
};
REGISTER_COMPONENT(Veil);

struct Tweening : testing::Test, TestScene {
  // What `read` gives after each of the next frames.
  template <class Read>
  std::vector<int> Course(int frames, Read read) {
    std::vector<int> course;
    // The frame runs before the read, so the first entry is the value after 0.1 s, not the
    // starting value.
    for (int i = 0; i < frames; ++i) RunFrames(), course.push_back(RoundToInt(read()));
    return course;
  }

  Gauge gauge;
};

TEST(Ease, EveryCurveJoinsItsEndsAndMirrorsItsFamily) {
  // Curves come in threes from 1 on: the one that starts slowly, its mirror image, and the two
  // joined at the middle. The cast relies on this order of the enum.
  for (int in = 1; in <= static_cast<int>(Ease::kInBack); in += 3) {
    const auto at = [in](int form, float time) {
      return Eased(static_cast<Ease>(in + form), time);
    };
    EXPECT_NEAR(at(0, 0.9999f), 1, 0.02f) << in;
    EXPECT_LT(at(0, 0.3f), 0.3f) << in;
    EXPECT_FLOAT_EQ(at(1, 0.75f), 1 - at(0, 0.25f)) << in;
    EXPECT_NEAR(at(2, 0.5f), 0.5f, 1e-6f) << in;
  }
  EXPECT_NEAR(Eased(Ease::kOutBack, 0.58f), 1.1f, 0.005f);
  EXPECT_EQ(Parsed<Ease>("inOutCirc"), Ease::kInOutCirc);
}

TEST_F(Tweening, ASequenceLosesNoTimeAndStartsFromWhatItFinds) {
  std::string calls;
  const Tween up = TweenTo(gauge, &Gauge::level, 100, 0.25f).With(Ease::kLinear).Delayed(0.1f);
  up.OnComplete([&] { calls += '!'; });
  TweenTo(gauge, &Gauge::level, -40, 0.2f).With(Ease::kLinear).Relative().After(up).OnUpdate([&] {
    calls += '.';
  });
  // The delay ends at 0.1 s, then 0.1 of 0.25 s gives 40. The first tween ends at 0.35 s, so by
  // 0.4 s the second has already run 0.05 s down from 100 and shows 90. It ends at 60, as its -40
  // counts from the value it finds.
  EXPECT_EQ(Course(7, [&] { return gauge.level; }), (std::vector{0, 40, 80, 90, 70, 60, 60}));
  EXPECT_EQ(calls, "!...");
  EXPECT_FALSE(Service<Tweens>().AnyOn(gauge));
}

TEST_F(Tweening, AKilledOrOrphanedTweenDoesNotComplete) {
  int completed = 0;
  const auto count = [&] { ++completed; };
  auto brief = std::make_unique<Gauge>();
  Gauge follower;
  TweenTo(*brief, &Gauge::level, 1, 1).OnComplete(count);
  const Tween first = TweenTo(gauge, &Gauge::count, 100, 1).OnComplete(count);
  // Lasting no time, this would complete as soon as its predecessor did, so it shows whether a
  // kill is mistaken for an end.
  const Tween second = TweenTo(follower, &Gauge::level, 1, 0).After(first).OnComplete(count);
  RunFrames(5);
  EXPECT_TRUE(Service<Tweens>().AnyOn(gauge) && second.IsRunning());
  brief.reset();
  Service<Tweens>().KillAllOn(gauge);
  EXPECT_FALSE(second.IsRunning());
  RunFrames(10);
  // The value stays where the kill left it: half of the second under the default ease gives 1 -
  // 0.5 * 0.5, or 75 of 100.
  EXPECT_EQ(gauge.count, 75);
  EXPECT_EQ(completed, 0);
}

TEST_F(Tweening, OnlyRealTimeGoesOnWhileTheGameStands) {
  SceneClock().timeScale = 0;
  SceneObject& object = Make("<object><TweenScale to='3' seconds='0.2'/></object>");
  TweenTo(gauge, &Gauge::level, 1, 0.2f);
  TweenTo(object, &SceneObject::LocalPosition, &SceneObject::SetLocalPosition, {4, 0, 0}, 0.2f)
      .InRealTime();
  RunFrames(2);
  // The tween from code stands still with the game, whereas the tweener component below reaches
  // its end without being asked for real time.
  EXPECT_EQ(gauge.level, 0);
  EXPECT_EQ(object.LocalPosition().x, 4);
  EXPECT_EQ(object.LocalScale().x, 3);
}

TEST_F(Tweening, BeginningAgainTakesOverTheTweener) {
  SceneObject& object = Make("<object><Veil/></object>");
  const Veil& veil = *object.Get<Veil>();
  // This callback would switch the object off. The next Begin comes halfway and must drop it.
  TweenAlpha::Begin(object, 0.4f, 0).whenFinished = [&] { object.SetActive(false); };
  RunFrames(2);
  int finished = 0;
  const Subscription onFinished =
      TweenAlpha::Begin(object, 0.2f, 1).finished.Subscribe([&] { ++finished; });
  // Two of four frames took alpha from 1 to 0.5, where the new tween starts, so its first of two
  // frames gives 0.75.
  EXPECT_EQ(Course(3, [&] { return veil.alpha * 100; }), (std::vector{75, 100, 100}));
  EXPECT_TRUE(object.IsActive());
  EXPECT_EQ(finished, 1);
  // Two changes from the first run and two from the second; the third frame of the course adds
  // none.
  EXPECT_EQ(veil.changes, 4);

  // With no time to take, the value is set within the call and the tweener is left disabled.
  EXPECT_FALSE(TweenAlpha::Begin(object, 0, 0.25f).IsEnabled());
  EXPECT_EQ(veil.alpha, 0.25f);
  EXPECT_EQ(object.Components().size(), 2u);
  EXPECT_EQ(MistakeIn("<object><TweenAlpha/></object>"),
            "bad.xml:1: nothing here has the setting alpha");
}

TEST_F(Tweening, TweenersWaitRepeatAndTurnBack) {
  const std::pair<const char*, std::vector<int>> cases[] = {
      {"delaySeconds='0.15'", {0, 2, 6, 10, 10, 10}},
      {"repeat='loop'", {4, 8, 2, 6, 10, 4}},
      {"repeat='pingPong'", {4, 8, 8, 4, 0, 4}},
      {"onFinished='PlayBackward'", {4, 8, 10, 6, 2, 0}},
  };
  // A frame covers 4 of the 10 units. A loop carries the excess over (12 becomes 2) and pingPong
  // reflects it (12 becomes 8), but a tweener turned back by onFinished starts from 10 and so
  // gives 6.
  for (const auto& [setting, course] : cases) {
    const SceneObject& object = Make(std::string("<object><TweenPosition to='10' seconds='0.25' ") +
                                     setting + "/></object>");
    EXPECT_EQ(Course(6, [&] { return object.LocalPosition().x; }), course) << setting;
  }
}

}  // namespace
}  // namespace vorn
