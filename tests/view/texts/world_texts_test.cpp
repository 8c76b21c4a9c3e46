/*
 * Puts the overlay text into a shown battle and measures it, once for its sides against the screen
 * and once for its size. Creation may give null, so that is asserted before the overlay is used.
 * Bounds and screen are both taken in the UI root's own space, or they could not be compared.
 */
#include "view/texts/world_texts.h"

#include <gtest/gtest.h>

#include "engine/widgets/bounds.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/ui_root.h"
#include "view/cameras/iso_camera.h"
#include "view/support/world_scene.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

TEST(GenericTextOverlay, StaysOnTheScreenWhereverItIsToStand) {
  WorldScene scene;
  scene.ShowBattle("small");
  GenericTextOverlay* overlay = GenericTextOverlay::Create();
  ASSERT_NE(overlay, nullptr);
  const UiRoot& root = *UiRoot::Of(overlay->Object());
  const Rect screen = root.LocalRect();
  for (const float far : {-30.0f, 0.0f, 30.0f}) {
    overlay->ShowText("There is nothing to hit here", {far, 0, far}, {}, {}, 1, 1);
    const Rect text = WidgetBounds(overlay->Object(), root.Object());
    // An empty text would fit on any screen, so the checks below mean something just with a width.
    EXPECT_GT(text.width, 0);
    EXPECT_GE(text.x, screen.x) << far;
    EXPECT_LE(text.Max().x, screen.Max().x) << far;
  }
}

TEST(GenericTextOverlay, CanBeReadFromAnyHeight) {
  WorldScene scene;
  scene.ShowBattle("small");
  GenericTextOverlay* overlay = GenericTextOverlay::Create();
  ASSERT_NE(overlay, nullptr);
  WorldView::Current()->camera->SetCameraHeight(200);
  overlay->ShowText("Can't land here", {}, {}, {}, 1, 1);
  // What the eye meets is the font size times the overlay's scale: 36 at a scale of 0.5 would just
  // pass.
  const auto size = static_cast<float>(overlay->Object().GetInChildren<Label>()->FontSize());
  EXPECT_GE(size * overlay->Object().LocalScale().y, 18);
}

}  // namespace
}  // namespace vorn
