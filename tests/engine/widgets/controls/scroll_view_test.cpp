/*
 * Plays a hand on a scroll view, its bar and the controls inside it, then lets the scene run until
 * the offset comes to rest. The content is 1000 high and the window 300, so offsets from 0 to 700
 * are within the ends. Tests share the view and list of the fixture, and within a test each part
 * goes on from the offset that the last one left.
 */
#include "engine/widgets/controls/scroll_view.h"

#include <gtest/gtest.h>

#include "engine/support/test_hand.h"
#include "engine/widgets/controls/button.h"
#include "engine/widgets/controls/slider.h"
#include "engine/widgets/widget.h"

namespace vorn {
namespace {

// Ten buttons of 100 in a window of 300.
struct Scrolling : testing::Test, TestScene {
  Scrolling() {
    for (int i = 0; i < 10; ++i) Make("<widget height='100'><Button/></widget>", &list);
  }
  // Looks the child up afresh, so an index means another button once an earlier one is destroyed.
  SceneObject& Cell(size_t index) { return *list.Children().at(index); }
  float OffsetAtRest() {
    // Leaves time for gliding, springing back and centring to finish before the offset is read.
    RunSeconds(3);
    return view.Offset().y;
  }

  TestHand hand{*this};
  SceneObject& root = Make(R"(<root>
    <widget width="200" height="300">
      <scroll id="view"><column name="list" place="topEdge" align="stretch"/></scroll>
      <widget name="bar" place="rightEdge" margin="-10 0" width="10"><ScrollBar/><widget id="thumb" place="free"/></widget>
    </widget></root>)");
  // Members are initialised in the order of declaration: root must come before view, and view
  // before list.
  ScrollView& view = *root.GetInChildren<ScrollView>();
  SceneObject& list = *view.Object().FindChild("list");
};

TEST_F(Scrolling, ADragFromAButtonScrollsAndOutlastsTheButton) {
  int clicks = 0;
  const Subscription onClick = Cell(2).Get<Button>()->clicked.Subscribe([&] { ++clicks; });
  hand.Tap(Cell(2));
  hand.Drag(Cell(2), {30, 120});
  // The tap counts as a click, but the drag that began on the same button doesn't.
  EXPECT_EQ(clicks, 1);
  EXPECT_NEAR(OffsetAtRest(), 120, 1);
  EXPECT_EQ(view.Offset().x, 0);

  hand.MoveTo(Cell(2));
  hand.Press();
  hand.MoveBy({0, 50});
  // The pressed button goes away in the middle of the drag, which must carry on by itself.
  Cell(2).DestroyNow();
  hand.MoveBy({0, 50});
  EXPECT_TRUE(view.IsDragging());
  hand.Release();
  EXPECT_GT(OffsetAtRest(), 225) << "it glides on";
  EXPECT_LT(view.Offset().y, 400);
}

TEST_F(Scrolling, ItsEndsGiveAndComeBack) {
  hand.MoveTo(Cell(0));
  hand.Press();
  hand.MoveBy({0, -100}, 2);
  // Beyond an end the content follows at half the way: 100 gives 50.
  EXPECT_NEAR(view.Offset().y, -50, 0.1f);
  hand.Release();
  EXPECT_NEAR(OffsetAtRest(), 0, 0.01f);

  hand.input.TurnWheel(-100);
  EXPECT_NEAR(OffsetAtRest(), 700, 0.01f);
  view.keepWithin = false;
  hand.Drag(Cell(8), {0, 100});
  // Without keepWithin the drag of 100 from 700 stays at 800, past the end.
  EXPECT_NEAR(OffsetAtRest(), 800, 1);

  while (list.Children().size() > 2) Cell(0).DestroyNow();
  // Two buttons are 200 high and fit into the window of 300, so there is nothing left to scroll.
  view.ReturnWithin(true);
  hand.Drag(Cell(1), {0, 100});
  EXPECT_NEAR(OffsetAtRest(), 0, 0.01f) << "what fits isn't dragged";
  EXPECT_FALSE(root.FindChild("widget/bar/thumb")->IsActive());
}

TEST_F(Scrolling, ASpringArrivesUnlessItIsCaught) {
  int arrivals = 0;
  view.SpringTo({0, 300}, 8, [&] { ++arrivals; });
  EXPECT_EQ(OffsetAtRest(), 300);
  view.SpringTo({0, 0}, 1, [&] { ++arrivals; });
  hand.Tap(Cell(4));
  EXPECT_GT(OffsetAtRest(), 200);
  // The spring that was caught by the tap must not report an arrival.
  EXPECT_EQ(arrivals, 1);

  view.centerOnChild = true;
  view.SetOffset({0, 300});
  hand.Drag(Cell(4), {0, 70});
  // At 370 the middle of the window is at 520, within the button from 500 to 600. Its centre, 550,
  // less half the window gives 400.
  EXPECT_NEAR(OffsetAtRest(), 400, 0.01f);
}

TEST_F(Scrolling, TheBarFollowsAndLeads) {
  SceneObject& thumb = *root.FindChild("widget/bar/thumb");
  RunFrames();
  // The thumb takes the share of the bar that the window has of the content: 300 * 300 / 1000.
  // That leaves 210 to travel, so at the top its centre is 105 above the middle.
  EXPECT_EQ(thumb.Get<Widget>()->Size(), (Vector2{10, 90}));
  EXPECT_EQ(thumb.LocalPosition().y, 105);
  hand.Drag(thumb, {0, -105});
  // Half of the thumb's way is half of the 700 that the list can scroll.
  EXPECT_NEAR(OffsetAtRest(), 350, 0.5f);
  EXPECT_NEAR(thumb.LocalPosition().y, 0, 0.5f);
}

TEST_F(Scrolling, ASliderInTheListKeepsItsDrag) {
  SceneObject& object = Make(R"(<widget id="bar" place="fill"><ProgressBar/><Slider steps="4"/>
                                  <widget id="fill" place="leftEdge"/></widget>)",
                             &Cell(1));
  std::vector<float> values;
  const Subscription onChanged =
      object.Get<Slider>()->changed.Subscribe([&](float value) { values.push_back(value); });
  hand.Drag(object, {120, 200});
  // The press in the middle gives 0.5 and the drag passes 0.75 on its way to 1, in quarters as
  // there are 4 steps. The list stays put although the hand moved further down than across.
  EXPECT_EQ(values, (std::vector{0.5f, 0.75f, 1.0f}));
  hand.Key("Left");
  // One step back from 1 is 0.75, which fills 150 of the width of 200.
  EXPECT_EQ(object.FindChild("fill")->Get<Widget>()->Width(), 150);
  EXPECT_NEAR(OffsetAtRest(), 0, 0.01f);
}

}  // namespace
}  // namespace vorn
