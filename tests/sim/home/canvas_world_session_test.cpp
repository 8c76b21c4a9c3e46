/*
 * Runs the arrival, departure and after-load routines of a world session to their end and checks
 * what they asked of their host. The host owns the fakes for screen and client, and the tests keep
 * references to read them afterwards. Calls to the screen and events of the shuttles go into one
 * string, so a single comparison checks both content and order. Routines are stepped frame by
 * frame, while delayed work moves on when the context's own clock is advanced.
 */
#include "sim/home/canvas_world_session.h"

#include <fmt/core.h>
#include <gtest/gtest.h>

#include "model/profile/player_info.h"
#include "sim/home/test_home.h"
#include "sim/host/home_actions.h"
#include "sim/host/world_presenter.h"
#include "sim/movement/shuttles/shuttle_traffic.h"

namespace vorn {
namespace {

// Each entry ends in a space, so a missing, extra or swapped call shows up as a different text.
struct Screen : WorldPresenter {
  void PlayCameraIntro(const CameraIntro& intro) override {
    seen += fmt::format("intro({},{}) ", intro.target.x, intro.target.y);
  }
  void PlayBaseIntro(const TileEntity&, Vector2, float) override { seen += "circle "; }
  void ZoomCamera(float, float) override { seen += "zoom "; }
  bool SetHomeHudVisible(bool visible) override {
    seen += visible ? "show " : "hide ";
    return true;
  }
  bool HasDialog() const override { return dialog; }
  bool ShuttleShouldDepart() const override { return attacks; }

  std::string seen;
  bool dialog = false;
  bool attacks = true;
};

struct Client : HomeActions {
  bool IsOnline() const override { return online; }
  void LoadAutoDownloadBundles(std::function<void(const std::string&)>) override { ++downloads; }

  bool online = true;
  int downloads = 0;
};

// The host takes ownership, so the reference holds until another presenter is set.
Screen& Show(TestHome& home) {
  home.host.SetPresenter(std::make_unique<Screen>());
  return static_cast<Screen&>(home.host.Presenter());
}

// At 128 frames in a second.
float SecondsOf(TickRoutine routine) {
  // 1/128 is exact in binary, so the sum gathers no rounding error: 352 frames are exactly 2.75 s.
  // The step that finishes isn't counted, so a routine that ends at once takes 0 s.
  constexpr float kFrame = 1.0f / 128;
  float seconds = 0;
  while (!routine.Step(kFrame)) seconds += kFrame;
  return seconds;
}

// An unfinished tutorial gets the camera intro with or without the offsets. Its target (12, 22)
// lies two tiles from the castle's corner (10, 20) on both axes.
TEST(CanvasWorldSession, TheIntroDependsOnTheTutorial) {
  const struct {
    bool finished, useOffsets, castle;
    const char* seen;
  } cases[] = {{true, true, true, "circle show "},
               {false, false, true, "intro(12,22) show "},
               {false, true, true, "intro(12,22) show "},
               {true, false, false, "show "}};
  for (const auto& c : cases) {
    TestHome home;
    const Screen& screen = Show(home);
    home.features.Camera_BattleUseOffsets = c.useOffsets;
    home.Load(c.castle ? Standing(1, "castle-1", 10, 20) : "");
    home.user.Info().SetSwitch("tutorialfinished", c.finished, /*sendToServer=*/false);
    SecondsOf(home.World().WorldSession().OnWorldViewArrival());
    EXPECT_EQ(screen.seen, c.seen);
  }
}

// The first shuttle must be launched before the second leaves, and the routine ends without
// waiting for the second launch, hence one "launched" between two "leaves". An open dialog ends it
// at once with nothing shown.
TEST(CanvasWorldSession, ShuttlesLeaveOneAfterTheOtherWhenTheyCan) {
  const struct {
    const char* name;
    std::function<void(Screen&, TestHome&)> prepare;
    const char* seen;
    float seconds;
  } cases[] = {
      {"to attack", [](Screen&, TestHome&) {}, "hide leaves launched leaves ", 2.75f},
      {"from a dialog", [](Screen& screen, TestHome&) { screen.dialog = true; }, "", 0},
      {"to defend", [](Screen& screen, TestHome&) { screen.attacks = false; }, "zoom hide ", 0.25f},
      {"without a path",
       [](Screen&, TestHome& home) {
         home.World().Setup().canvasLayout = home.data->GetCanvasLayoutById("bare");
       },
       "zoom hide ", 0.25f},
  };
  for (const auto& c : cases) {
    TestHome home(R"(canvasLayouts { id: "bare" })");
    Screen& screen = Show(home);
    // The new state is ignored, so the expected text also shows that a shuttle changes state just
    // once during the routine.
    const auto leaves = [&](ShuttleNavigation::State) { screen.seen += "leaves "; };
    const Subscription subscriptions[] = {
        home.AddShuttle({4, 20, 0}).stateChanged.Subscribe(leaves),
        home.AddShuttle({4, 26, 0}).stateChanged.Subscribe(leaves),
        home.World().FindComponent<ShuttleTraffic>()->launched.Subscribe(
            [&](ShuttleNavigation&) { screen.seen += "launched "; })};
    c.prepare(screen, home);
    EXPECT_NEAR(SecondsOf(home.World().WorldSession().OnWorldViewDeparture()), c.seconds, 0.03)
        << c.name;
    EXPECT_EQ(screen.seen, c.seen) << c.name;
  }
}

// The client is looked at between 1.4 and 1.6 s after loading, and what it is then decides. A stay
// that has gone offline doesn't use up the one download: the second stay still gets it, and the
// third adds none.
TEST(CanvasWorldSession, TheDownloadStartsOnceOnTheFirstStayThatIsOnline) {
  TestHome home;
  home.host.SetHome(std::make_unique<Client>());
  auto& client = static_cast<Client&>(home.host.Home());
  const auto stay = [&](bool staysOnline) {
    client.online = true;
    SecondsOf(home.World().WorldSession().OnAfterWorldViewLoaded());
    home.context.delayed.Advance(1.4);
    client.online = staysOnline;
    home.context.delayed.Advance(0.2);
    return client.downloads;
  };
  EXPECT_EQ(stay(false), 0);
  EXPECT_EQ(stay(true), 1);
  EXPECT_EQ(stay(true), 1);
}

}  // namespace
}  // namespace vorn
