/*
 * Checks how queued input events are handed out frame by frame. The tests put in presses, moves,
 * releases and keys all at once, then run frames and read what each of them shows. An event that
 * would hide an earlier one waits for a later frame, and those behind it wait too.
 */
#include "engine/input/input.h"

#include <gtest/gtest.h>

#include "engine/support/test_scene.h"

namespace vorn {
namespace {

struct Inputs : testing::Test, TestScene {
  // What the pointer does in each of the next frames.
  std::string PointerOver(int frames) {
    std::string story;
    for (int i = 0; i < frames; ++i) {
      RunFrames();
      // A letter stands for one frame, so a press and a release in the same frame would show only
      // the press.
      story += input.PointerDown()   ? 'v'
               : input.PointerUp()   ? '^'
               : input.PointerHeld() ? '_'
                                     : '.';
    }
    return story;
  }

  Input& input = Service<Input>();
};

TEST_F(Inputs, ClicksFasterThanFramesAreNotLost) {
  for (const float x : {10.0f, 20.0f}) {
    input.Press({x, 0});
    input.Release({x, 5});
  }
  input.Move({30, 0});
  EXPECT_EQ(PointerOver(1), "v");
  EXPECT_EQ(input.PointerPosition(), (Vector2{10, 0}));
  // The two clicks take four frames, v^v^, and the move behind them doesn't shift the first press.
  EXPECT_EQ(PointerOver(4), "^v^.");
  EXPECT_EQ(input.PointerPosition(), (Vector2{30, 0}));
  EXPECT_TRUE(input.Touches().empty()) << "a hovering mouse is no touch";
}

TEST_F(Inputs, TheFirstFingerIsThePointer) {
  input.Press({1, 1}, 7);
  input.Press({50, 50}, 8);
  EXPECT_EQ(PointerOver(3), "v__");
  input.Move({52, 50}, 8);
  input.Move({55, 51}, 8);
  RunFrames();
  ASSERT_EQ(input.Touches().size(), 2u);
  EXPECT_EQ(input.Touches()[0].phase, Touch::Phase::kStill);
  // Both moves arrive in one frame and add up: from 50, 50 to 55, 51.
  EXPECT_EQ(input.Touches()[1].movement, (Vector2{5, 1}));
  // The second finger was last heard of three frames ago, at 0.1 seconds each.
  EXPECT_FLOAT_EQ(input.Touches()[1].deltaSeconds, 0.3f);
  EXPECT_EQ(input.PointerPosition(), (Vector2{1, 1}));

  input.Release({1, 1}, 7);
  EXPECT_EQ(PointerOver(2), "^.");
  input.Press({2, 2}, 9);
  EXPECT_EQ(PointerOver(1), ".") << "not while another is down";
}

TEST_F(Inputs, KeysAndTypingKeepTheirOrder) {
  input.Type("a");
  input.PressKey("Left Shift");
  input.PressKey("Left");
  input.PressKey("Left");
  input.ReleaseKey("Left");
  input.Type("B");
  RunFrames();
  EXPECT_TRUE(input.KeyDown("Left") && input.KeyHeld("Left") && !input.KeyUp("Left"));
  // These are the typed a, the shift key and Left twice, as a repeated press is a stroke too. The
  // release has to wait, since Left went down in this frame, and the B waits behind it.
  ASSERT_EQ(input.KeyStrokes().size(), 4u);
  EXPECT_EQ(input.KeyStrokes()[0].text, "a");
  EXPECT_TRUE(input.KeyStrokes()[3].shift);
  RunFrames();
  EXPECT_TRUE(input.KeyUp("Left") && !input.KeyHeld("Left") && input.KeyHeld("Left Shift"));
  EXPECT_EQ(input.KeyStrokes().at(0).text, "B");
}

TEST_F(Inputs, AClaimedKeyDoesntGoDownAgainWhileItIsHeld) {
  input.PressKey("Escape");
  RunFrames();
  input.ClaimKey("Escape");
  EXPECT_FALSE(input.KeyDown("Escape"));
  // There was no release in between, so this is only the key repeating.
  input.PressKey("Escape");
  RunFrames();
  EXPECT_FALSE(input.KeyDown("Escape"));
}

}  // namespace
}  // namespace vorn
