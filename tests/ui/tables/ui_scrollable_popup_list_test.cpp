/*
 * Drives a drop-down list inside a dialog with simulated taps, drags and keys, and checks what it
 * reports, where it opens and what closes it. Make shows the dialog, fills the list and
 * subscribes, and the texts reported from then on are gathered in heard, a space after each. The
 * open list is a scene object of its own, drop_down_list, so tests look it up by that name and
 * hold a Handle to see it destroyed.
 */
#include "ui/tables/ui_scrollable_popup_list.h"

#include <gtest/gtest.h>

#include "engine/widgets/controls/scroll_view.h"
#include "ui/dialogs/qv_base_dialog.h"
#include "ui/support/ui_scene.h"
#include "ui/tables/qv_ui_grid.h"

namespace vorn {
namespace {

struct PopupList : testing::Test {
  UIScrollablePopupList& Make(int count, const std::string& settings = "position='0 100 0'") {
    scene.ShowDialog(
        "<panel style='dialogDepth'><BaseDialog/><use id='choice' template='ui/parts/drop_down' " +
        settings + "/></panel>");
    auto& list = scene.Get<UIScrollablePopupList>("choice");
    std::vector<std::string> items;
    for (int i = 0; i < count; ++i) items.push_back("item" + std::to_string(i));
    list.SetItems(items);
    onChange = list.changed.Subscribe([this](const std::string& text) { heard += text + ' '; });
    scene.RunFrames(10);
    return list;
  }
  // The frames give an animated list time to open or close. Tests that call Show and measure at
  // once set isAnimated='false' instead.
  void TapAndWait(const SceneObject& object) {
    scene.hand.Tap(object);
    scene.RunFrames(12);
  }
  QVUIGrid& Rows() const { return *scene.Object("drop_down_list").GetInChildren<QVUIGrid>(); }

  UiScene scene;
  std::string heard;
  // Declared last and so destroyed first, before the string its callback writes to.
  Subscription onChange;
};

TEST_F(PopupList, ATapChoosesAndADragOnlyScrolls) {
  auto& list = Make(30);
  EXPECT_EQ(heard, "item0 ");
  TapAndWait(list.Object());
  const Handle<SceneObject> dropDown = &scene.Object("drop_down_list");
  // The list hangs from 24 below its centre at y 100, so its top edge is at 76. Thirty rows of 44
  // would need far more than 280, so the height is capped and the rest is scrolled.
  EXPECT_EQ(scene.RectOf("drop_down_list"), (Rect{-120, 100 - 24 - 280, 240, 280}));

  // 132 is three rows of 44. The drag begins on a row, which must not count as choosing it: heard
  // below has no item3.
  scene.hand.Drag(*Rows().Cells()[3], {0, 132});
  EXPECT_NEAR(Rows().View()->Offset().y, 132, 1);
  TapAndWait(scene.Object("thumb"));
  EXPECT_TRUE(list.IsOpen());

  TapAndWait(*Rows().Cells()[6]);
  EXPECT_EQ(heard, "item0 item6 ");
  EXPECT_EQ(list.SelectedIndex(), 6);
  EXPECT_EQ(scene.TextOf("valueLabel"), "item6");
  EXPECT_FALSE(dropDown);
}

TEST_F(PopupList, OpensTowardsTheRoomAndIsAsLargeAsItsItems) {
  auto& list = Make(0, "position='600 -100 0' isAnimated='false'");
  list.Show();
  EXPECT_FALSE(list.IsOpen());
  // "gone" is not among the items, so the list ends up with no value but still opens.
  list.SetItems({"short", "a text that is a good deal longer than the list is wide"});
  list.SetValue("gone");
  list.Show();
  const Rect rect = scene.RectOf("drop_down_list");
  // At y -100 it opens upwards, its lower edge 24 above the centre. Centred on x 600, a width
  // above 400 would reach past 800, so it is pushed left until it ends at 640.
  EXPECT_EQ(rect.y, -76);
  EXPECT_EQ(rect.height, 2 * 44 + 16);
  EXPECT_GT(rect.width, 400);
  EXPECT_EQ(rect.Max().x, 640);
  EXPECT_FALSE(list.Value());
}

TEST_F(PopupList, KeysChooseAndEscapeLeavesTheDialogOpen) {
  auto& list = Make(3);
  TapAndWait(list.Object());
  // The choice stops at both ends instead of wrapping: the first Up on item0 and the third Down on
  // item2 report nothing.
  for (const char* key : {"Up", "Down", "Down", "Down", "Up", "Escape"}) scene.hand.Key(key);
  EXPECT_EQ(heard, "item0 item1 item2 item1 ");
  EXPECT_FALSE(list.IsOpen());
  EXPECT_FALSE(scene.ui.GetCurrentDialog()->IsClosed());
}

TEST_F(PopupList, ClosesWhenItIsLeft) {
  auto& list = Make(3);
  // Destroying the list has to come last, as the other ways and the tap that opens it need its
  // object.
  const std::function<void()> ways[] = {[&] { scene.hand.Tap(list.Object()); },
                                        [&] {
                                          scene.hand.Tap(list.Object(), {400, 0});
                                        },
                                        [&] { list.Object().DestroyNow(); }};
  for (const auto& leave : ways) {
    TapAndWait(list.Object());
    const Handle<SceneObject> dropDown = &scene.Object("drop_down_list");
    leave();
    scene.RunFrames(12);
    EXPECT_FALSE(dropDown);
  }
}

TEST_F(PopupList, AManualOneOpensWhereTheLastTouchWas) {
  auto& list = Make(3, "openOn='manual' isAnimated='false'");
  TapAndWait(list.Object());
  EXPECT_FALSE(list.IsOpen());
  scene.hand.Tap(list.Object(), {-300, 200});
  list.Show();
  // The touch becomes the upper left corner: x is the left edge and Max().y the top one.
  EXPECT_NEAR(scene.RectOf("drop_down_list").x, -300, 0.01);
  EXPECT_NEAR(scene.RectOf("drop_down_list").Max().y, 200, 0.01);
}

TEST_F(PopupList, AHandlerThatSetsItIsNotToldAgain) {
  auto& list = Make(3);
  const Subscription insisting = list.changed.Subscribe([&](auto) { list.SetValue("item2"); });
  list.SetValue("item0");
  EXPECT_EQ(list.Value(), "item2");
  list.SetValue(std::nullopt);
  // The second item0 is from the outer SetValue. Neither the nested change to item2 nor the
  // clearing is reported.
  EXPECT_EQ(heard, "item0 item0 ");
}

}  // namespace
}  // namespace vorn
