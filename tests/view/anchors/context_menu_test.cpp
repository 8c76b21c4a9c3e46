/*
 * Checks that a context menu follows its element, stays on the screen, and closes on a tap outside
 * it but not on one inside.
 */
#include <gtest/gtest.h>

#include "engine/support/test_hand.h"
#include "engine/support/widget_scene.h"
#include "engine/widgets/panels/panel.h"
#include "view/anchors/base_context_menu_overlay.h"

namespace vorn {
namespace {

TEST(ContextMenu, StaysBesideItsElementAndOnTheScreenUntilATapElsewhere) {
  WidgetScene scene;
  TestHand hand(scene);
  SceneObject& element = scene.Show("<widget width='50' height='50'><Panel depth='7'/></widget>");
  const Handle<SceneObject> menu = &scene.Show(R"(<panel depth='5'><BaseContextMenuOverlay/>
      <widget id='boundWidget' pivot='top' width='100' height='200'><TouchArea/></widget></panel>)");
  menu->Get<BaseContextMenuOverlay>()->Track(element, {80, 10, 0});
  // One above the element's panel at 7, whatever depth the menu itself was given.
  EXPECT_EQ(menu->Get<Panel>()->Depth(), 8);

  // The menu sits 10 above the element until its 200 high widget, hanging from its top, would
  // leave the screen: -160 - 200 is the lower edge at -360, so -190 becomes -160.
  for (const auto& [elementY, menuY] : {std::pair{0.0f, 10.0f}, {-170, -160}, {-200, -160}}) {
    element.SetLocalPosition({0, elementY, 0});
    scene.RunFrames();
    EXPECT_EQ(menu->LocalPosition(), (Vector3{80, menuY, 0}));
  }

  hand.Tap(*menu, {0, -100});
  ASSERT_TRUE(menu);
  hand.Tap(scene.root->Object(), {-630, 350});
  EXPECT_FALSE(menu);
}

}  // namespace
}  // namespace vorn
