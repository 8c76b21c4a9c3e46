// The demo's parts, with the controls that they are wired to.
#include <gtest/gtest.h>

#include "engine/support/test_hand.h"
#include "engine/support/widget_scene.h"
#include "engine/widgets/controls/slider.h"
#include "engine/widgets/controls/text_input.h"
#include "engine/widgets/text/label.h"
#include "ui/dialogs/dialog_symbol.h"

namespace vorn {
namespace {

TEST(Parts, ADialogAnswersAHand) {
  WidgetScene scene;
  TestHand hand(scene);
  scene.Show(R"(<use template='ui/parts/dialog' title='title'>
      <use id='slider' template='ui/parts/slider'/>
      <use id='field' template='ui/parts/text_field'/></use>)");
  bool closed = false;
  scene.root->Object().GetInChildren<DialogSymbol>()->closeClicked = [&] { closed = true; };
  scene.RunFrames();

  hand.Tap(scene.Object("slider"));
  EXPECT_NEAR(scene.Get<Slider>("slider").Value(), 0.5, 0.01);
  hand.Tap(scene.Object("field"));
  hand.input.Type("[b]Ada");
  scene.RunFrames();
  EXPECT_EQ(scene.Get<Label>("written").Fitted().Letters().size(), 6u);
  EXPECT_NEAR(scene.RectOf("caret").x, scene.RectOf("written").Max().x, 1);
  hand.input.Compose("ma");  // shown, and not yet typed
  scene.RunFrames();
  EXPECT_EQ(scene.Get<Label>("written").Fitted().Letters().size(), 8u);
  EXPECT_NEAR(scene.RectOf("caret").x, scene.RectOf("written").Max().x, 1);
  EXPECT_EQ(scene.Get<TextInput>("field").Text(), "[b]Ada");

  scene.Object("back").DestroyNow();  // so that the only face is the close button's
  const Rect face = scene.RectOf("face");
  hand.MoveTo(scene.Object("close"));
  hand.Press();
  EXPECT_EQ(scene.RectOf("face").y, scene.RectOf("foot").y);
  EXPECT_FALSE(closed);
  hand.Release();
  EXPECT_EQ(scene.RectOf("face"), face);
  EXPECT_TRUE(closed);
}

}  // namespace
}  // namespace vorn
