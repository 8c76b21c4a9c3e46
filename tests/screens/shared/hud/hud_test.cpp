/*
 * Checks how the interface over the world hides itself and how a tap on the world is told from
 * other gestures. The first test compares positions and visibility with those at rest. The second
 * replays finger paths frame by frame, since WorldTap has to be read once in each frame to follow
 * the finger.
 */
#include <gtest/gtest.h>

#include "engine/widgets/widget.h"
#include "screens/shared/hud/base_hud_ui.h"
#include "screens/shared/hud/world_tap.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

TEST(BaseHudUi, FadesAndSlidesTowardsTheEdgesAndTurnsRoundHalfway) {
  UiScene scene;
  auto& hud = scene
                  .Show(R"(<widget place="fill"><Panel/>
      <widget id="corner" width="10" height="10"><UIAnchor side="topLeft" offset="40 0"/></widget>
      <widget id="middle" width="10" height="10"><UIAnchor side="center"/></widget>
    </widget>)")
                  .Add<BaseHudUi>();
  // The places at rest are noted before anything is hidden, because the offsets below are measured
  // from them.
  const Vector2 corner = scene.RectOf("corner").Center(), middle = scene.RectOf("middle").Center();

  hud.SetVisible(false, /*animated=*/false);
  scene.RunFrames();
  // A widget anchored to the top left goes 25 to the left and 25 up. One in the centre has no edge
  // to go to and only fades.
  EXPECT_EQ(scene.RectOf("corner").Center(), (corner + Vector2{-25, 25}));
  EXPECT_EQ(scene.RectOf("middle").Center(), middle);
  EXPECT_EQ(scene.Get("middle").FinalAlpha(), 0);

  hud.SetVisible(true, /*animated=*/true);
  scene.RunFrames(10);
  const float reached = hud.Visibility();
  EXPECT_GT(reached, 0.3f);
  hud.SetVisible(false, /*animated=*/true);
  scene.RunFrames(2);
  // Turned round halfway, the fade goes on from the value it had reached instead of jumping to 1
  // first.
  EXPECT_NEAR(hud.Visibility(), reached, 0.05f);
  scene.RunFrames(45);
  EXPECT_EQ(hud.Visibility(), 0);
}

TEST(WorldTap, IsNoDragNoPinchAndBeginsAndEndsOffTheInterface) {
  struct Case {
    const char* what;
    std::vector<float> path;  // of the finger's x; the interface begins at 1180
    bool secondFinger, isTap;
  };
  // A move of 20 is still a tap and one of 21 is not. The greatest distance counts, so a return to
  // the start doesn't help. The last two paths are short enough but cross the edge at 1180, one at
  // its beginning and one at its end.
  const Case cases[] = {
      {"within the slack", {100, 120}, false, true},
      {"beyond it", {100, 121}, false, false},
      {"there and back", {100, 150, 100}, false, false},
      {"a pinch", {100, 100}, true, false},
      {"from a widget", {1185, 1175}, false, false},
      {"onto a widget", {1175, 1185}, false, false},
  };
  UiScene scene;
  scene.Show("<widget width='100' place='rightEdge'><Panel/><TouchArea/></widget>");
  Input& input = scene.hand.input;
  // One object serves all the cases, so each gesture must leave nothing behind for the next.
  WorldTap tap;
  for (const Case& each : cases) {
    int taps = 0;
    const auto frame = [&] { scene.RunFrames(), taps += tap.Read().has_value(); };
    input.Press({each.path.front(), 300}, 0), frame();
    // The second finger comes and goes before the first is lifted, and still spoils the tap.
    if (each.secondFinger) {
      input.Press({400, 300}, 1), frame();
      input.Release({400, 300}, 1), frame();
    }
    for (const float x : each.path) input.Move({x, 300}, 0), frame();
    // The additional frame would reveal a tap that is reported twice.
    input.Release({each.path.back(), 300}, 0), frame(), frame();
    EXPECT_EQ(taps, each.isTap) << each.what;
  }
}

}  // namespace
}  // namespace vorn
