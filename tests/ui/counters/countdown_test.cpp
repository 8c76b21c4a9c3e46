/*
 * Checks timers that follow the game's clock and the widgets built on them. A target is set
 * relative to that clock, then the tests either run frames or let a longer time pass, and compare
 * the text and the number of events. A target that is reached raises finished; one that had passed
 * when it was set raises overdue instead. The banner and the hiding timer are tested for what they
 * do to their object's visibility.
 */
#include "ui/counters/countdown.h"

#include <gtest/gtest.h>

#include "model/army/power_cores/power_core.h"
#include "ui/counters/disable_countdown.h"
#include "ui/counters/limited_time_banner.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;

class CountdownTest : public testing::Test {
 protected:
  void Aim(TimeSpan ahead) { countdown.SetTargetTime(Online().Context().Now() + ahead); }
  std::string Text() const { return scene.TextOf("countdownLabel"); }

  UiScene scene;
  Countdown& countdown = *scene.Show(R"(<use template="ui/parts/countdown"/>)").Get<Countdown>();
  int finished = 0, overdue = 0;
  // Declared after the countdown and both counters, so the subscriptions end before anything that
  // they use.
  Subscription onFinished = countdown.finished.Subscribe([this] { ++finished; });
  Subscription onOverdue = countdown.overdue.Subscribe([this] { ++overdue; });
};

TEST_F(CountdownTest, CountsDownAndFinishesOnce) {
  scene.RunFrames(3);
  EXPECT_EQ(finished, 0) << "without a target";

  // Part seconds are cut off, not rounded: 90.4 shows as 1m 30s, and 89.9 half a second later as
  // 1m 29s.
  Aim(90'400ms);
  EXPECT_EQ(Text(), "1m 30s");
  scene.RunSeconds(0.5f);
  EXPECT_EQ(Text(), "1m 29s");
  scene.Pass(89s);
  scene.RunSeconds(3);
  EXPECT_EQ(Text(), "0s");
  EXPECT_TRUE(countdown.IsFinished());
  // The clock is about two seconds past the target by now. A countdown that has finished does not
  // turn overdue as well.
  EXPECT_EQ(std::pair(finished, overdue), std::pair(1, 0));
}

TEST_F(CountdownTest, ATargetThatHasPassedIsOverdueEachSecond) {
  Aim(-5s);
  scene.RunSeconds(2.5f);
  EXPECT_EQ(Text(), "");
  EXPECT_EQ(std::pair(finished, overdue), std::pair(0, 2));
}

TEST_F(CountdownTest, AHandlerMaySetTheNextTarget) {
  const Subscription again = countdown.finished.Subscribe([this] { Aim(2500ms); });
  // Finishes at 0.5 and is aimed at 3.0 from within its own event. At 1.5 there are 1.5 seconds
  // left, shown as 1s, and by 3.5 it has finished again.
  Aim(500ms);
  scene.RunSeconds(1.5f);
  EXPECT_EQ(Text(), "1s");
  scene.RunSeconds(2);
  EXPECT_EQ(finished, 2);
}

TEST_F(CountdownTest, AnOverrideLastsUntilTheNextTarget) {
  Aim(51h + 5min);
  countdown.SetFormatTran("time-left");
  EXPECT_EQ(Text(), "2d 3h left");
  // The override spells out all units where the countdown showed the two largest, and it stands
  // still while two seconds go by. The format set before still applies to it.
  countdown.OverrideWithTimeSpan(51h + 5min);
  scene.RunSeconds(2);
  EXPECT_EQ(Text(), "2d 3h 5m 0s left");

  Aim(51h + 5min);  // the very second that it showed last
  EXPECT_EQ(Text(), "2d 3h left");
  countdown.SetFormatTran("level-n");
  countdown.AddReplacement("Level", "7");
  EXPECT_EQ(Text(), "Level 7");
}

TEST(LimitedTimeBanner, ShowsTheLifetimeAndThenWhatIsLeftOfIt) {
  UiScene scene({.moreConfig = R"(powerCores { id: "brief" expiryTimeInSecs: 3600 })"});
  ModelContext& context = Online().Context();
  context.clientFeatures.DebugForceFeatureEnabled(ClientFeatureType::PowerCoresTimeLimited, true);
  SceneObject& object = scene.Show(R"(<use template="ui/parts/limited_time"/>)");
  auto& banner = *object.Get<LimitedTimeBanner>();
  PowerCore core(Data(), "brief", 1);
  // The banner doesn't look at the core again by itself here: this handler sets the timer anew
  // when the time is up, and that hides the expired core's banner.
  const Subscription refresh = banner.finished.Subscribe([&] { banner.SetTimerIfRequired(&core); });

  banner.SetTimerIfRequired(nullptr);
  EXPECT_FALSE(object.IsActive());
  banner.SetTimerIfRequired(&core);
  // The core's time hasn't been started, so its full lifetime of 3600 seconds is shown.
  EXPECT_EQ(scene.TextOf("countdownLabel"), "1h 0m 0s");

  core.StartExpiryTime(context);
  scene.Pass(30min);
  banner.SetTimerIfRequired(&core);
  EXPECT_EQ(scene.TextOf("countdownLabel"), "30m 0s");
  EXPECT_TRUE(object.IsActive());
  scene.Pass(31min);
  scene.RunFrames(2);
  EXPECT_FALSE(object.IsActive());
}

TEST(DisableCountdown, HidesEachTimeOrOnce) {
  UiScene scene;
  for (const bool oneShot : {false, true}) {
    SceneObject& object = scene.Show("<widget/>");
    DisableCountdown::Disable(object, 1, oneShot);
    scene.RunSeconds(0.9f);
    EXPECT_TRUE(object.IsActive());
    scene.RunSeconds(0.3f);
    EXPECT_FALSE(object.IsActive());
    // Showing the object again starts a new second, unless it was one-shot. In that case it is
    // still visible 1.2 seconds later.
    object.SetActive(true);
    scene.RunSeconds(0.9f);
    EXPECT_TRUE(object.IsActive());
    scene.RunSeconds(0.3f);
    EXPECT_EQ(object.IsActive(), oneShot);
  }
}

}  // namespace
}  // namespace vorn
