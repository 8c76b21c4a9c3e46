/*
 * Runs real windows on a virtual display of 320 by 200 and checks what they show, what input they
 * pass on, and how they pace, pause and end the main loop. The display is driven by typed commands
 * for pointer, keys and window, whose effects arrive while the loop runs. The tests therefore
 * check a condition in every drawn frame and close the window once it holds.
 */
#include "engine/window/window.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>

#include "engine/drawing/drawn_scene.h"
#include "engine/support/virtual_display.h"

namespace vorn {
namespace {

using WallClock = std::chrono::steady_clock;

struct WindowTest : testing::Test {
  // Runs the main loop until that holds after a frame; false if it doesn't in good time.
  bool RunUntil(Window& window, const std::function<bool()>& holds) {
    // Without a limit, a condition that never comes true would keep Run from returning and hang
    // the test.
    const auto limit = WallClock::now() + std::chrono::seconds(20);
    bool held = false;
    const Subscription check = test.scene.phases.drawing.Subscribe([&] {
      if ((held = holds()) || WallClock::now() > limit) window.Close();
    });
    window.Run();
    return held;
  }

  // Declared before the scene, the display is there first and goes last.
  VirtualDisplay display{320, 200};
  TestScene test;
};

TEST_F(WindowTest, ShowsWhatIsDrawnOffScreen) {
  MountDemoAssets();
  Service<Screen>().Resize(320, 200);
  test.Make(R"(<object><use template="scenes/parts/sun"/>
      <camera position="0 5 -7" rotation="30 0 0" background="sea"/>
      <model><plane size="8" color="grass"/>
        <use template="models/nature/fir" position="2 0 0" around="5"/></model></object>)");
  Service<Drawing>().Start(Gpu::OpenOffScreen());
  test.RunFrames();
  const Image offScreen = Service<Drawing>().ReadScreen();
  // A blank picture would match a blank window, so the reference must have plenty of different
  // values.
  ASSERT_GT(std::set(offScreen.bytes.begin(), offScreen.bytes.end()).size(), 100);

  Window window("island", 320, 200);
  EXPECT_TRUE(RunUntil(window, [&] { return display.Screenshot() == offScreen; }));
  EXPECT_EQ(test.log.Lines(), std::vector<std::string>());
}

TEST_F(WindowTest, FeedsTheInputAndTheScreen) {
  Window window("input", 320, 200);
  const Input& input = Service<Input>();
  Vector2 pressedAt;
  std::string heard;
  display.Do("input",
             "windowfocus mousemove 30 50 click 3 click 1 click 4 key --window 0 a Escape "
             "windowsize 200 100");
  // The new size and the last key may arrive in different frames, so it waits for both.
  EXPECT_TRUE(RunUntil(window, [&] {
    if (input.PointerDown()) pressedAt = input.PointerPosition(), heard += "down ";
    if (input.Wheel() > 0) heard += "wheel ";
    for (const KeyStroke& stroke : input.KeyStrokes()) heard += stroke.key + stroke.text + ' ';
    return Service<Screen>().Size() == Vector2{200, 100} && heard.ends_with("Escape ");
  }));
  // The right click made before the left one leaves no trace. A letter comes as two strokes, one
  // with the key and one with the text; a single one would read "Aa ".
  EXPECT_EQ(heard, "down wheel A a Escape ");
  // The display counts from the top and the engine from the bottom, at pixel centres: 200 - 50 -
  // 0.5 = 149.5.
  EXPECT_LT(Distance(pressedAt, {30.5f, 149.5f}), 0.01f);
}

// What these keys do is the same with every layout, and what gives an order writes nothing.
TEST_F(WindowTest, KnowsItsKeysInEveryLayout) {
  Window window("keys", 320, 200);
  ASSERT_EQ(std::system("setxkbmap ru"), 0);
  // Key codes name the place on the keyboard, so they press the same keys whatever the layout.
  constexpr char kA[] = "38", kPadSeven[] = "79";
  display.Do("keys", fmt::format("windowfocus key {0} key ctrl+{0} key {1} key Escape", kA,
                                 kPadSeven));
  std::string heard;
  EXPECT_TRUE(RunUntil(window, [&] {
    for (const KeyStroke& stroke : Service<Input>().KeyStrokes()) {
      heard += (stroke.control ? "^" : "") + stroke.key + stroke.text + ' ';
    }
    return heard.ends_with("Escape ");
  }));
  EXPECT_EQ(heard, "A ф ^Left Ctrl ^A Home Escape ");
}

TEST_F(WindowTest, KeepsToTheFrameRateAndPausesWhileMinimised) {
  Window window("pause", 320, 200);
  test.scene.targetFrameRate = 20;
  std::vector<bool> pauses;
  const Subscription onPause =
      test.scene.pauseChanged.Subscribe([&](bool paused) { pauses.push_back(paused); });
  int frames = 0;
  const auto start = WallClock::now();
  EXPECT_TRUE(RunUntil(window, [&] {
    EXPECT_FALSE(test.scene.IsPaused());
    // Only a lower bound, as 20 frames a second are at least 50 ms apart but a busy machine may
    // take longer.
    EXPECT_GE(WallClock::now() - start, frames * std::chrono::milliseconds(50));
    if (++frames == 5) display.Do("pause", "windowunmap sleep 0.3 windowmap");
    return pauses.size() == 2;
  }));
  EXPECT_EQ(pauses, (std::vector{true, false}));
}

TEST_F(WindowTest, ClosesWhenItsDisplayIsGone) {
  Window window("lost", 320, 200);
  int frames = 0;
  const Subscription onFrame = test.scene.phases.drawing.Subscribe([&] {
    if (++frames == 3) display.End();
  });
  window.Run();
  // Nothing calls Close here: Run has to return by itself, without another frame.
  EXPECT_EQ(frames, 3);
}

}  // namespace
}  // namespace vorn
