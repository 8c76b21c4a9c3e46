/*
 * Checks where an alert places itself so that it covers nothing touchable. A HUD with buttons
 * along the lower edge and a panel on the left switches them on and off, and the alert has to move
 * up, move right or return to where it stood alone.
 */
#include "screens/shared/toasts/alert_toast.h"

#include <gtest/gtest.h>

#include "engine/widgets/bounds.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

TEST(AlertToast, ItCoversNothingThatCanBeTouched) {
  UiScene scene;
  SceneObject& hud = scene.Show(R"(
      <widget place="fill"><Panel/>
        <widget name="buttons" place="bottomEdge" height="80" active="false"><TouchArea/></widget>
        <widget name="panel" place="leftEdge" width="480" active="false"><TouchArea/></widget>
      </widget>)");
  const SceneObject& message = AlertToast::AddToRootUI("Beacon is on guard now.", 60)->Object();
  // Twenty frames let the alert settle before it is measured. The bounds are relative to the HUD,
  // whose middle is x 0, and y stays at or below 0 while the lower edge is free.
  const auto place = [&] {
    scene.RunFrames(20);
    return WidgetBounds(message, hud);
  };
  const Rect alone = place();
  EXPECT_NEAR(alone.Center().x, 0, 1);

  SceneObject &buttons = scene.Object("buttons"), &panel = scene.Object("panel");
  for (const bool isLowerEdgeTaken : {false, true}) {
    buttons.SetActive(isLowerEdgeTaken);
    EXPECT_EQ(place().y > 0, isLowerEdgeTaken);
    EXPECT_NEAR(place().Center().x, 0, 1);
    panel.SetActive(true);
    EXPECT_GT(place().x, WidgetBounds(panel, hud).Max().x);
    EXPECT_EQ(place().y > 0, isLowerEdgeTaken);
    panel.SetActive(false);
  }
  buttons.SetActive(false);
  EXPECT_EQ(place(), alone);

  // A dialog covers the buttons, and would be covered itself.
  buttons.SetActive(true);
  BasicDialog::Show("Upgraded!");
  EXPECT_EQ(place(), alone);
}

}  // namespace
}  // namespace vorn
