/*
 * Checks where widgets end up: in boxes such as rows, columns, grids and tables, beside anchors,
 * and on screens of different shapes. Most tests show a piece of XML, change something and compare
 * rectangles, whose x and y are the lower left corner with y pointing up. Some read the result at
 * once and others after a frame, and this difference is part of what they check: layout asked for
 * is up to date straight away, while some followers wait for a frame or a call.
 */
#include "engine/widgets/layout/layout.h"

#include <gtest/gtest.h>

#include "engine/support/widget_scene.h"
#include "engine/widgets/bounds.h"
#include "engine/widgets/layout/edge_anchors.h"
#include "engine/widgets/layout/screen_anchor.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/ui_utils.h"

namespace vorn {
namespace {

class LayoutTest : public testing::Test, public WidgetScene {};

TEST_F(LayoutTest, AScreenThatIsTooNarrowShowsMoreUnits) {
  const UiRoot& ui = *Make("<root activeHeight='720' leastWidth='960'/>").Get<UiRoot>();
  const struct {
    int width, height, unitsHigh;
  } cases[] = {{1280, 720, 720}, {1024, 768, 720}, {480, 720, 1440}};
  // At 720 units high, 1024 by 768 is exactly 960 wide and passes. 480 by 720 would be 480 wide,
  // half of the least width, so the height doubles to 1440.
  for (const auto& [width, height, unitsHigh] : cases) {
    SetScreen(width, height);
    EXPECT_EQ(ui.ActiveHeight(), unitsHigh) << width;
    // The root is scaled so that the screen is two world units high, however many units it shows.
    EXPECT_FLOAT_EQ(ui.Object().LocalScale().x, 2.0f / static_cast<float>(unitsHigh));
  }
}

TEST_F(LayoutTest, PlacesAChildAsItsBoxAndItsWishesSay) {
  // In each, the outer widget's top left corner is the origin.
  const std::string fixed = "<widget width='20' height='10'/>";
  // The pivot at the top left puts the origin there, so that places within the box have negative
  // y.
  const auto in = [](std::string box, std::string attributes, std::string children) {
    return "<" + box + " pivot='topLeft' " + attributes + ">" + children + "</" + box + ">";
  };
  // The id marks the widget that is measured. Cases that need other attributes write their own.
  const std::string it = "<widget id='it' width='30' height='10'/>";
  // Padding starts with left and top: 1 + 20 + 4 gives x 25, and 2 + 10 gives y -12. With
  // justify='end', 100 - 54 leaves 46, so the second child starts at 70. Spread shares the 30 left
  // over as two gaps of 15. Growing by 1 and 2 splits 90 into 30 and 60. An inactive child takes
  // neither room nor gap, and one with a place of its own stands outside the flow.
  const std::pair<std::string, Rect> cases[] = {
      {in("row", "gap='4' padding='1 2 3 4'", fixed + it), {25, -12, 30, 10}},
      {in("row", "gap='4'", "<widget width='20' active='false'/>" + it), {0, -10, 30, 10}},
      {in("row", "width='100' height='30' justify='end'", fixed + it), {70, -20, 30, 10}},
      {in("row", "width='100' gap='0' justify='spread'", fixed + it + fixed), {35, -10, 30, 10}},
      {in("row", "width='110' height='8' gap='0' align='stretch'",
          fixed + "<widget grow='1'/><widget id='it' grow='2'/>"),
       {50, -8, 60, 8}},
      {in("row", "width='50' gap='0'",
          fixed + "<row id='it'><widget width='90' height='2'/></row>"),
       {20, -6, 30, 2}},
      {in("row", "gap='0'", "<stack grow='1'>" + it + "</stack><widget grow='1' height='10'/>"),
       {0, -10, 30, 10}},
      {in("column", "width='100' gap='4'", fixed + "<widget id='it' height='6' margin='5 1'/>"),
       {5, -21, 90, 6}},
      {in("column", "width='100'", "<sprite id='it' sprite='gold'/>"), {30, -40, 40, 40}},
      {in("column", "width='100'", "<sprite id='it' sprite='gold' height='20' alignSelf='end'/>"),
       {80, -20, 20, 20}},
      {in("column", "width='100'", "<widget id='it' height='6' maxWidth='60'/>"), {20, -6, 60, 6}},
      {in("row", "", fixed + "<widget id='it' width='8' height='8' place='topRight' margin='-4'/>"),
       {16, -4, 8, 8}},
      {in("widget", "width='100' height='50'",
          "<object><widget id='it' height='5' place='bottomEdge'/></object>"),
       {0, -50, 100, 5}},
      {in("grid", "width='100' gap='2' cellWidth='40' align='start'", fixed + fixed + it),
       {0, -22, 30, 10}},
      {in("grid", "width='100' gap='4' columns='2'", fixed + "<widget id='it'/>"),
       {52, -10, 48, 10}},
      {in("grid", "width='100' height='44' gap='4' columns='2'",
          fixed + fixed + "<widget id='it' grow='1'/>"),
       {0, -44, 48, 20}},
      {in("table", "gap='2' columns='2'", "<widget width='50' height='4'/>" + fixed + fixed + it),
       {52, -22, 30, 10}},
      {in("table", "gap='2' columns='2' justify='center'", fixed + fixed + it), {11, -22, 30, 10}},
      {in("grid", "width='100' gap='4' columns='2' justify='spread'",
          fixed + fixed + "<widget id='it'/>"),
       {0, -24, 100, 10}},
  };
  // In the grids, two columns with a gap of 4 make (100 - 4) / 2 = 48 each, and cells of 40 fit
  // twice into 100, so the third wraps. Table columns are as wide as their widest cell: 50 + 2
  // gives x 52. A centred last row of 30 in a table of 30 + 2 + 20 starts at 11.
  for (const auto& [xml, rect] : cases) {
    SceneObject& shown = Show(xml);
    EXPECT_EQ(RectOf("it"), rect) << xml;
    shown.DestroyNow();
  }
}

TEST_F(LayoutTest, BoundsAreRightAtOnceEvenInWhatWasNeverActive) {
  // No frame runs in this test, so asking for the bounds has to bring the layout up to date
  // itself, in an inactive tree too.
  for (const std::string active : {"true", "false"}) {
    SceneObject& cell = Show("<column width='120' gap='0' active='" + active + R"('>
        <column gap='0'><label id='text'/><widget id='extra' height='30'/></column></column>)");
    // A line of text is 22 high; the words set next need two lines in a width of 120.
    EXPECT_EQ(WidgetBounds(cell).height, 22 + 30);
    Get<Label>("text").SetText("Words enough for two lines");
    EXPECT_EQ(WidgetBounds(cell).height, 44 + 30);
    Object("extra").SetActive(false);
    EXPECT_EQ(WidgetBounds(cell), (Rect{-60, -22, 120, 44}));
    // With the inactive widget counted, its 30 are added below the text: from -22 down to -52.
    EXPECT_EQ(WidgetBounds(cell, Inactive::kInclude), (Rect{-60, -52, 120, 74}));
    cell.DestroyNow();
  }
}

TEST_F(LayoutTest, WhatIsBeingCreatedInABoxKnowsItsSize) {
  struct Asker : Component {
    // Keeps the width as it is during creation, since a look at it later wouldn't show whether it
    // was known in time.
    void OnCreated() override { width = Object().Get<Widget>()->Width(); }
    int32_t width = 0;
  };
  SceneObject& column = Show("<column width='120'/>");
  SceneObject& original = Show("<widget active='false'/>");
  original.Add<Asker>();
  RunFrames();
  // The copy is switched on while it is being made, and no frame runs before the check, so the 120
  // must come from the column at once.
  SceneObject& cell =
      Instantiate(original, &column, [](SceneObject& copy) { copy.SetActive(true); });
  EXPECT_EQ(cell.Get<Asker>()->width, 120);
}

TEST_F(LayoutTest, BoundsAreRelativeToAnyObjectAndLeaveOutWhatIsClipped) {
  // A scale of 0 can't be undone, so bounds worked out by way of world positions would fail here.
  SceneObject& outer = Show(R"(<object scale='0'><object id='other' position='5 0 0'/>
      <widget id='list' width='10' height='20' position='100 0 0' scale='2'>
        <panel clipping='hard'><widget width='999' height='999'/></panel></widget></object>)");
  // The list is 10 by 20 at scale 2, hence 20 by 40 around 100. The widget of 999 is clipped by
  // the panel and adds nothing.
  EXPECT_EQ(WidgetBounds(outer), (Rect{90, -20, 20, 40}));
  EXPECT_EQ(WidgetBounds(Object("list"), Object("other")), (Rect{85, -20, 20, 40}));
  // An object without widgets gives an empty rectangle at its own position.
  EXPECT_EQ(WidgetBounds(Object("other"), outer), (Rect{5, 0, 0, 0}));
}

TEST_F(LayoutTest, CodeThatMovesAnObjectWinsUntilItPutsItBack) {
  SceneObject& row = Show(R"(<row gap='0' pivot='left'><widget id='a' width='10'/>
      <widget id='b' width='10'/><widget id='c' width='10'/></row>)");
  const Vector3 home = Object("b").LocalPosition();
  EXPECT_EQ(home.x, 15);
  Object("b").SetLocalPosition({0, 50, 0});
  Get("a").SetWidth(30);
  RunFrames();
  EXPECT_EQ(Object("b").LocalPosition(), (Vector3{0, 50, 0}));
  // The moved widget still keeps its room in the row: 30 for the first and 10 for itself put the
  // third at 40.
  EXPECT_EQ(RectOf("c").x, 40);
  // Setting the very position that the row had given hands the widget back to the row, which then
  // puts it at 30, not at the old place.
  Object("b").SetLocalPosition(home);
  EXPECT_EQ(RectOf("b").x, 30);

  SceneObject& copy = Instantiate(row, &root->Object());
  copy.FindChild("a")->SetActive(false);
  RunFrames();
  // The copy's children still obey their row: without the first, the third spans 10 to 20 and its
  // centre is at 15.
  EXPECT_EQ(copy.FindChild("c")->LocalPosition().x, 15);
}

TEST_F(LayoutTest, ANewPivotKeepsThePlaceAndANewSizeIsTold) {
  Show("<row name='row' position='7 7 0' scale='2'><widget id='a' width='10' height='20'/></row>");
  RunFrames();
  const Rect before = RectOf("a");
  Get("row").SetPivot(Pivot::kBottomRight);
  Get("a").SetPivot(Pivot::kTopLeft);
  // A pivot changes the point that the position refers to, so the position has to shift for the
  // rectangle to stay.
  EXPECT_EQ(RectOf("a"), before);

  std::string told;
  const Subscription onChild = Get("a").sizeChanged.Subscribe([&] { told += "child "; });
  const Subscription onRow = Get("row").sizeChanged.Subscribe([&] { told += "row "; });
  Get("a").SetWidth(11);
  // The widget tells of its new size within the call, but the row does so when it is next laid
  // out.
  EXPECT_EQ(told, "child ");
  RunFrames(2);
  // Two frames run, and yet the row tells of its change once.
  EXPECT_EQ(told, "child row ");
}

TEST_F(LayoutTest, EdgeAnchorsFollowEachFrameOrOnDemand) {
  // The last two widgets are anchored to each other. Such a circle must neither hang the layout
  // nor disturb the other anchors.
  Show(R"(<object>
      <widget id='frame'><EdgeAnchors target='target' margin='-2'/></widget>
      <widget id='once' width='6' height='6'>
        <EdgeAnchors eachFrame='false'><left target='target' fraction='1' offset='4'/></EdgeAnchors>
      </widget>
      <widget id='target' width='20' height='10' position='100 0 0'/>
      <widget id='x'><EdgeAnchors target='y'/></widget><widget id='y'><EdgeAnchors target='x'/></widget>
    </object>)");
  EXPECT_EQ(RectOf("once"), (Rect{114, -3, 6, 6}));
  Get("target").SetWidth(40);
  // The target now spans 80 to 120, and the margin of -2 widens the frame by 2 on every side.
  EXPECT_EQ(RectOf("frame"), (Rect{78, -7, 44, 14}));
  RunFrames();
  // With eachFrame off, the anchor stays at the old right edge, 110 + 4, until it is told to
  // update.
  EXPECT_EQ(RectOf("once").x, 114);
  UIUtils::UpdateAllAnchors(root->Object());
  EXPECT_EQ(RectOf("once").x, 124);
  UIUtils::StretchWidgetWidth(Show("<widget name='wide' height='4'/>"));
  EXPECT_EQ(RectOf("wide"), (Rect{-640, -2, 1280, 4}));
}

TEST_F(LayoutTest, AnAnchorStandsBesideTheWordsOfALabel) {
  Show(R"(<object>
      <label id='label' text='Lock' literal='true' align='center' width='200'/>
      <widget id='icon' width='10' height='10'><EdgeAnchors><right target='label' offset='-8'/></EdgeAnchors></widget>
    </object>)");
  // The label is 200 wide with its words in the middle, so the anchor has to go by the text's
  // rectangle and not by the widget's.
  EXPECT_FLOAT_EQ(RectOf("icon").Max().x, Get("label").Object().Get<Label>()->TextRect().x - 8);
}

TEST_F(LayoutTest, TheScreenIsTwoWorldUnitsHighAndAnchorsKeepOutOfTheNotch) {
  struct NotchedAnchor : ScreenAnchor {
    Insets SafeArea() const override { return {.left = 40, .top = 10}; }
  };
  SetScreen(2400, 1080);
  SceneObject& object = Show("<object/>");
  NotchedAnchor& anchor = object.Add<NotchedAnchor>();
  anchor.offset = {1, -1};
  // The screen is 1600 by 720 units. At the top left, -800 + 40 + 1 gives -759 and 360 - 10 - 1
  // gives 349. At the bottom the notch on the left doesn't shift the middle, so x is the offset
  // alone.
  for (const auto& [side, position] :
       {std::pair{Pivot::kTopLeft, Vector3{-759, 349, 0}}, {Pivot::kBottom, {1, -361, 0}}}) {
    anchor.side = side;
    RunFrames();
    EXPECT_EQ(object.LocalPosition(), position);
  }
  EXPECT_NEAR(object.Position().y, -361 / 360.0, 1e-5);
  // The pixel is the middle of the top edge, (0, 360) in units. Seen from the object at (1, -361),
  // that is (-1, 721).
  EXPECT_EQ(root->FromScreen({1200, 1080}, object), (Vector2{-1, 721}));
  EXPECT_EQ(root->ToScreen({-1, 721}, object), (Vector2{1200, 1080}));
  EXPECT_TRUE(UIUtils::IsRatioHigherThanTwo());
  EXPECT_FALSE(UIUtils::IsRatioLowerThanOneFive());
}

TEST_F(LayoutTest, ClampingMovesOnlyWhatIsOutsideAndFavoursLeftAndBottom) {
  // With a margin of 10 the limits are 630 and 350 to either side. The first ends exactly at 630
  // and stays; the second ends at 650 and moves back by 20. The third is wider than the screen, so
  // its left edge goes from -1000 to -630 and the right one stays outside.
  const std::pair<std::string, Vector2> cases[] = {{"width='100' position='580 0 0'", {0, 0}},
                                                   {"width='100' position='600 -400 0'", {-20, 50}},
                                                   {"width='2000'", {370, 0}}};
  for (const auto& [attributes, way] : cases) {
    SceneObject& object = Show("<widget " + attributes + "/>");
    const Vector3 before = object.LocalPosition();
    // The call moves the object and returns the way it went, so both are compared.
    EXPECT_EQ(UIUtils::ClampWithinScreen(object, 10), way) << attributes;
    EXPECT_EQ(ToVector2(object.LocalPosition() - before), way);
  }
}

}  // namespace
}  // namespace vorn
