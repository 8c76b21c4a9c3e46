// What reaches the screen's pixels. A unit is a pixel here.
#include <gtest/gtest.h>

#include "engine/drawing/drawing.h"
#include "engine/drawing/textures/image_file.h"
#include "engine/support/widget_scene.h"
#include "engine/widgets/panels/draw_order.h"
#include "engine/widgets/sprites/ui_scaling_sprite.h"

namespace vorn {
namespace {

// Draws a scene of widgets off screen on a screen of 64 by 64 and reads single pixels back.
class DrawnTest : public testing::Test, public WidgetScene {
 protected:
  DrawnTest() {
    SetScreen(64, 64);
    root->SetActiveHeight(64);
    Show("<camera orthographic='true' halfHeight='1' near='-10' far='10'/>");
    Service<Drawing>().Start(Gpu::OpenOffScreen());
  }

  // From the screen's centre.
  Color At(int x, int y) {
    // A frame is run for every pixel asked for, so changes made just before the call are in the
    // picture.
    RunFrames();
    return Service<Drawing>().ReadScreen().At(32 + x, 32 + y);
  }
  static std::string Fill(const std::string& color, const std::string& more = "") {
    // At 99 by 99 a centred sprite covers the whole screen, so a pixel without its colour was
    // clipped, masked or drawn over.
    return "<sprite sprite='solid' width='99' height='99' color='" + color + "' " + more + "/>";
  }
};

constexpr Color kRed{1, 0, 0, 1};

TEST_F(DrawnTest, DrawsInTheOrderThatRayCastsAssume) {
  const std::string red = Fill("#ff0000", "id='red'"), blue = Fill("#0000ff", "id='blue'");
  // Red must win in all of these. Later siblings cover earlier ones, a parent's depth outranks
  // that order, a panel covers plain widgets whatever their depth, nested panels go by the depth
  // of the outer one, and a negative depth puts a panel beneath the widgets.
  for (const std::string& xml : {
           blue + red,
           "<widget depth='1'>" + red + "</widget>" + blue,
           "<panel>" + red + "</panel><widget depth='9'>" + blue + "</widget>",
           "<panel depth='2'><panel>" + red + "</panel></panel><panel depth='1'>" + blue +
               "</panel>",
           red + "<panel depth='-1'>" + blue + "</panel>",
       }) {
    SceneObject& shown = Show("<object>" + xml + "</object>");
    EXPECT_EQ(At(0, 0), kRed) << xml;
    // Asked both ways round, so that an answer that ignores its arguments fails.
    EXPECT_TRUE(IsDrawnOver(Object("red"), Object("blue"))) << xml;
    EXPECT_FALSE(IsDrawnOver(Object("blue"), Object("red"))) << xml;
    // A red sprite left over from one case could hide a wrong order in the next.
    shown.DestroyNow();
  }
}

TEST_F(DrawnTest, NestedPanelsClipAndFade) {
  Show(R"(<widget width='40' height='40' alpha='0.5'><panel clipping='hard' position='3 0 0'>
      <panel clipping='soft' softness='0 10' clip='-99 0 199 99'>)" +
       Fill("#ff0000") + "</panel></panel></widget>");
  // The hard clip ends at 20, the edge of the widget 40 wide, although the panel itself is moved
  // by 3. Pixel 19 is the last one inside.
  EXPECT_NEAR(At(19, 15).r, 0.5, 0.01);
  EXPECT_EQ(At(20, 15).r, 0);
  // The fade is 10 high and starts at 0. The centre of pixel 4 is at 4.5, which gives 0.45, times
  // the alpha of 0.5 that comes from the widget around both panels.
  EXPECT_NEAR(At(0, 4).r, 0.5 * 0.45, 0.01);
  EXPECT_EQ(At(0, -1).r, 0);
}

TEST_F(DrawnTest, AScrollViewShowsItsContentWithinItsFrame) {
  Show("<widget width='20' height='20'><scroll clipping='hard'>" + Fill("#ff0000") +
       "</scroll></widget>");
  // The frame is 20 high, so pixel 9 is the last within it and pixel 10 the first beyond.
  EXPECT_EQ(At(0, 9), kRed);
  EXPECT_EQ(At(0, 10), kBlack);
}

TEST_F(DrawnTest, AModelIsDrawnBetweenTwoWidgets) {
  Show("<object>" + Fill("#0000ff") +
       "<models><model material='materials/unlit' scale='40'><block color='#00ff00' position='0 "
       "-0.5 0'/></model></models>"
       "<sprite sprite='solid' color='#ff0000'/></object>");
  // The model takes its place in the order of its siblings: over the blue sprite, under the red
  // one. The block reaches 20 to either side, so 10 shows the model and 30 the sprite behind it.
  EXPECT_EQ(At(0, 0), kRed);
  EXPECT_EQ(At(10, 0), (Color{0, 1, 0, 1}));
  EXPECT_EQ(At(30, 0), (Color{0, 0, 1, 1}));
}

TEST_F(DrawnTest, AMaskIsBakedUntilTheSpriteChanges) {
  Image leftHalf(2, 1);
  // Just the left of the two pixels is set, so the mask hides the right half of the sprite.
  leftHalf.Set(0, 0, kWhite);
  Write("mask.png", EncodePng(leftHalf));
  auto& sprite = *Show(
                      "<scalingSprite sprite='solid' color='#ff0000' width='60' height='60' "
                      "maskAsset='mask'/>")
                      .Get<UIScalingSprite>();
  sprite.ApplyMask();
  EXPECT_EQ(At(-25, 0), kRed);
  EXPECT_EQ(At(25, 0), kBlack);
  // Another sprite drops the baked mask, and the right half shows again until ApplyMask is called
  // anew.
  sprite.SetSprite("plate");
  EXPECT_FALSE(sprite.IsMaskBaked());
  EXPECT_EQ(At(25, 0), kRed);
  sprite.SetGrey(true);
  sprite.SetColor(kWhite);
  sprite.SetSprite("gold");
  const Color grey = At(5, -5);
  // Equal red and blue alone would also hold for a black pixel, hence the lower limit on red.
  EXPECT_TRUE(grey.r > 0.5f && grey.r == grey.b);
}

}  // namespace
}  // namespace vorn
