/*
 * Checks what panels cost in draw calls and rebuilds, how clipping and fading add up for a ray
 * cast, and whether a tween can drive a clip rectangle. The tests build a scene from XML, run
 * frames so that the widget system does its work, and then read its figures or ask the panels.
 */
#include <gtest/gtest.h>

#include "engine/support/widget_scene.h"
#include "engine/tweens/tween.h"
#include "engine/widgets/panels/draw_order.h"
#include "engine/widgets/panels/panel.h"
#include "engine/widgets/widget_system.h"

namespace vorn {
namespace {

class PanelTest : public testing::Test, public WidgetScene {
 protected:
  WidgetSystem::Figures NextFrame() {
    RunFrames();
    return Service<WidgetSystem>().LastFrame();
  }
};

TEST_F(PanelTest, BreaksBatchesOnlyForTexturesAndRebuildsOnlyWhatChanged) {
  Show(R"(<column><label id='text' text='a'/><sprite sprite='gold'/><label text='[u]b'/>
      <sprite sprite='alloy' grey='true'/><sprite atlas='samples/buildings' sprite='mortar'/>
      <label text='c'/><panel id='list'><sprite id='cell' sprite='gold'/></panel></column>)");
  // The list's panel takes one of these calls and everything else two, which is why hiding the
  // list's only cell leaves two.
  EXPECT_EQ(NextFrame().drawCalls, 3);
  EXPECT_EQ(NextFrame().panelsRebuilt, 0);
  Object("list").SetLocalPosition({0, 30, 0});
  Get<Panel>("list").SetAlpha(0.5f);
  EXPECT_EQ(NextFrame().panelsRebuilt, 0);
  Get("cell").SetColor(kBlack);
  EXPECT_EQ(NextFrame().panelsRebuilt, 1);
  Get("cell").SetAlpha(0);
  EXPECT_EQ(NextFrame().drawCalls, 2);
}

TEST_F(PanelTest, AnswersWhatARayCastAsks) {
  Show(R"(<widget width='100' height='100' alpha='0.5'>
      <panel id='list' clipping='hard' position='0 500 0' alpha='0.5'>
        <panel id='inner' clipping='soft' clip='0 -999 999 999'><widget id='cell'/></panel>
      </panel></widget>)");
  // Without a clip of its own the list uses its parent's 100 by 100 square. It sits 500 higher, so
  // in its own coordinates the square starts at -50 - 500 = -550.
  EXPECT_EQ(Get<Panel>("list").ClipRect(), (Rect{-50, -550, 100, 100}));
  EXPECT_EQ(Get("cell").FinalAlpha(), 0.25f);
  EXPECT_FALSE(IsClippedAway(Object("cell"), Vector3{10, 0, 0} / 360));
  EXPECT_TRUE(IsClippedAway(Object("cell"), Vector3{-10, 0, 0} / 360));
  // This point is within the inner clip, but 60 - 500 = -440 lies above the list's upper edge at
  // -450, so outer panels clip too.
  EXPECT_TRUE(IsClippedAway(Object("cell"), Vector3{10, 60, 0} / 360));
  EXPECT_FALSE(IsInHiddenPanel(Object("cell")));
  Get<Panel>("list").SetAlpha(0);
  EXPECT_TRUE(IsInHiddenPanel(Object("cell")));
}

TEST_F(PanelTest, ItsClipRectangleCanBeTweened) {
  Panel& panel =
      *Show("<widget width='100' height='20'><Panel clipping='hard'/></widget>").Get<Panel>();
  TweenTo(panel, &Panel::ClipRect, &Panel::SetClipRect, Rect{-50, -10, 0, 20}, 1)
      .With(Ease::kLinear);
  RunSeconds(0.5f);
  // Half way from 100 to 0, with slack for a tenth of a second.
  EXPECT_NEAR(panel.ClipRect().width, 50, 10.1);
  RunSeconds(1);
  EXPECT_EQ(panel.ClipRect(), (Rect{-50, -10, 0, 20}));
}

}  // namespace
}  // namespace vorn
