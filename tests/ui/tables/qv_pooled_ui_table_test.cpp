/*
 * Drives pooled tables that are 600 long, mostly over cells of 100 with gaps of 10, so entry n
 * starts at n times 110. Populate just takes the list; cells come with the next layout, or through
 * a direct call such as UpdateCells or PrePopulateCells. The tests read the cells' names and
 * rectangles to see what is made, reused, kept in place or reported as a mistake.
 */
#include "ui/tables/qv_pooled_ui_table.h"

#include <gtest/gtest.h>

#include "engine/widgets/controls/scroll_view.h"
#include "engine/widgets/text/label.h"
#include "ui/tables/list_scene.h"

namespace vorn {
namespace {

TEST(PooledTable, HasTheCellsOfItsRegion) {
  // Cells are made some way past the view: by default entry 6, at 660, gets one and entry 7, at
  // 770, does not; a bounding of 600 takes in entry 8, at 880, but not 9, at 990.
  const std::pair<const char*, const char*> cases[] = {
      {"", "0 1 2 3 4 5 6"},
      {"customPopulateRegionBounding='600'", "0 1 2 3 4 5 6 7 8"},
      {"generateAllCellsFromStart='true'", "0 1 2 3 4 5 6 7 8 9"},
      {"inverted='true'", "9 8 7 6 5 4 3"}};
  for (const auto& [settings, names] : cases) {
    ListScene scene;
    auto& table = scene.ShowList<QVPooledUITable>("table", std::string("cell='cell' ") + settings);
    table.Populate(NumbersBelow(10), NameCell);
    EXPECT_EQ(NamesIn(table), "");
    scene.RunFrames();
    EXPECT_EQ(NamesIn(table), names) << settings;
  }
}

TEST(PooledTable, ACellThatLeavesIsTheNextThatComes) {
  for (const std::string settings : {"", "canPool='false'", "keepInvisible='true'"}) {
    ListScene scene;
    auto& table = scene.ShowList<QVPooledUITable>("table", "cell='cell' " + settings);
    table.Populate(NumbersBelow(100), NameCell);
    scene.RunFrames();
    const Handle<SceneObject> first = &scene.Object("0");
    int changes = 0;
    const Subscription counting = table.visibleCellsChanged.Subscribe([&] { ++changes; });

    table.View()->SetOffset({0, 250});
    scene.RunFrames(3);
    // At offset 250 entry 0 is out of reach and 7 is the first to come in. The object is handed on
    // to 7, destroyed when pooling is off, or left as "0" by keepInvisible.
    EXPECT_EQ(first ? first->name : "gone", settings.empty()      ? "7"
                                            : table.keepInvisible ? "0"
                                                                  : "gone");
    EXPECT_EQ(scene.RectOf("3"), (Rect{-200, 300 + 250 - 330 - 100, 400, 100}));
    // Several entries come into reach, but the listeners hear of it once.
    EXPECT_EQ(changes, 1);
  }
}

TEST(PooledTable, ScrollsToAnEntryWithoutFillingAllBefore) {
  struct Case {
    int index;
    float middle;  // of its cell afterwards
  };
  for (const float strength : {0.0f, 20.0f}) {
    ListScene scene;
    auto& table = scene.ShowList<QVPooledUITable>("table");
    int fills = 0;
    table.Populate(NumbersBelow(100'000),
                   [&](SceneObject& cell, int i) { NameCell(cell, i), ++fills; });
    // A cell is brought to the middle unless the list ends too soon: the last one stops with its
    // lower edge at -300, so its middle is at -250, and entry 1 stays at 300 - 110 - 50 = 140.
    for (const Case& one : {Case{70'000, 0}, {69'990, 0}, {99'999, -250}, {1, 140}, {12, 0}}) {
      table.ScrollToIndex(one.index, strength);
      scene.RunSeconds(1);
      const auto cells = table.Cells();
      const auto cell = std::ranges::find(cells, std::to_string(one.index), &SceneObject::name);
      ASSERT_NE(cell, cells.end());
      EXPECT_NEAR((*cell)->Position().y * 360, one.middle, 0.01) << one.index;
      EXPECT_EQ(table.IsScrollNearBeginning(100), one.index == 1);
    }
    EXPECT_LT(fills, 150);

    const std::string before = NamesIn(table);
    // This index is one past the last and must leave the view alone.
    table.ScrollToIndex(100'000, strength);
    scene.RunSeconds(1);
    EXPECT_EQ(NamesIn(table), before);
    table.ScrollToEnd(strength);
    table.ScrollToBeginning(strength);
    scene.RunSeconds(1);
    EXPECT_EQ(NamesIn(table), "0 1 2 3 4 5 6");
  }
}

TEST(PooledTable, ItsBarReachesBothEnds) {
  ListScene scene;
  auto& table = scene.ShowList<QVPooledUITable>("table");
  table.Populate(NumbersBelow(100'000), [](Widget& cell, int i) {
    NameCell(cell.Object(), i);
    // The first fifty cells are a third as high as the rest, so a length reckoned from them alone
    // would be far too short.
    cell.SetHeight(i < 50 ? 50 : 150);
  });
  scene.RunFrames(2);
  scene.hand.MoveTo(scene.Object("thumb"));
  scene.hand.Press();
  scene.hand.MoveBy({0, -288});
  EXPECT_NEAR(std::stoi(table.Cells().front()->name), 50'000, 100);
  scene.hand.MoveBy({0, -300});
  EXPECT_EQ(table.Cells().back()->name, "99999");
  // The last cell ends at -300, and half its height of 150 is 75.
  EXPECT_NEAR(table.Cells().back()->Position().y * 360, -225, 0.01);
  scene.hand.MoveBy({0, 600});
  EXPECT_EQ(table.Cells().front()->name, "0");
  EXPECT_TRUE(table.IsScrollNearBeginning(1));
}

TEST(PooledTable, WhatIsLookedAtStaysWhenTheListChanges) {
  for (const bool inverted : {false, true}) {
    ListScene scene;
    auto& table = scene.ShowList<QVPooledUITable>("table");
    table.inverted = inverted;
    const auto list = table.Populate(NumbersBelow(40), NameCell);
    table.ScrollToIndex(20, 0);
    scene.RunFrames();
    const std::string names = NamesIn(table);
    const Rect place = scene.RectOf("20");

    list->InsertAtBeginning(-1);
    list->Append(40);
    // After the insertion entry 20 has index 21, and this list equals the one the table now has;
    // neither may move the view.
    list->Replace(NumbersBelow(41, -1));
    scene.RunFrames();
    EXPECT_EQ(NamesIn(table), names);
    EXPECT_EQ(scene.RectOf("20"), place);
    table.ScrollToBeginning(0);
    scene.RunFrames();
    EXPECT_EQ(NamesIn(table), inverted ? "40 39 38 37 36 35 34" : "-1 0 1 2 3 4 5");

    // A list that the table no longer shows has no say.
    table.Populate(2, [](CellSlot& slot) { NameCell(slot.Take(), slot.Index()); });
    scene.RunFrames();
    list->InsertAtBeginning(-2);
    list->Append(41);
    scene.RunFrames();
    EXPECT_EQ(NamesIn(table), inverted ? "1 0" : "0 1");
  }
}

TEST(PooledTable, SectionsHaveAHeaderEach) {
  ListScene scene;
  auto& table = scene.ShowList<QVPooledUITable>(
      "table", "cell='cell' header='ui/parts/section_header' generateAllCellsFromStart='true'");
  // The empty section still gets its header and takes up number 1, so the last cells are named 2.0
  // to 2.2.
  const std::vector<std::vector<int>> sections{{10, 11}, {}, {30, 31, 32}};
  const auto nameHeader = [](Label& header, int section) { header.Object().name = 'A' + section; };
  table.PopulateSections(sections, nameHeader, NameCell);
  scene.RunFrames();
  EXPECT_EQ(NamesIn(table), "A 10 11 B C 30 31 32");
  EXPECT_EQ(table.Cells<Label>().size(), 3u);

  table.PopulateSections(sections, nameHeader, [](SceneObject& cell, int, int section, int row) {
    cell.name = fmt::format("{}.{}", section, row);
  });
  scene.RunFrames();
  EXPECT_EQ(NamesIn(table), "A 0.0 0.1 B C 2.0 2.1 2.2");
}

TEST(PooledTable, SaysWhyItIsEmptyOnceItKnows) {
  ListScene scene;
  SceneObject& shown =
      scene.Show(R"(<use template='ui/parts/table' height='600' cell='cell' empty='why'>
      <widget id='waiting' height='40'/></use>)");
  auto& table = *shown.Get<QVPooledUITable>();
  const Handle<SceneObject> waiting = &scene.Object("waiting");
  scene.RunFrames();
  EXPECT_TRUE(waiting && !scene.Object("emptyNote").IsActive());

  const auto list = table.Populate(std::vector{1, 3}, [](CellSlot& slot, int number) {
    // Odd numbers take no cell, so a list of two entries still counts as empty, until 4 comes.
    if (number % 2 == 0) NameCell(slot.Take(), number);
  });
  scene.RunFrames();
  EXPECT_TRUE(!waiting && scene.Object("emptyNote").IsActive());
  list->Append(4);
  scene.RunFrames();
  EXPECT_EQ(NamesIn(table), "4");
  EXPECT_FALSE(scene.Object("emptyNote").IsActive());
}

TEST(PooledTable, CentresAFewCards) {
  ListScene scene;
  scene.Write("card.xml", "<widget width='100'/>");
  auto& table = scene.ShowList<QVPooledUITable>("table_across", "cell='card' centreIfFits='true'");
  table.Populate(NumbersBelow(2), NameCell);
  scene.RunFrames();
  // Two cards and a gap make 210, centred from -105 to 105, so the second card starts at 5.
  EXPECT_EQ(scene.RectOf("1"), (Rect{5, -300, 100, 600}));
  scene.hand.Drag(scene.Object("1"), {-100, 0});
  EXPECT_EQ(scene.RectOf("1").x, 5);
}

TEST(PooledTable, MisuseIsNamedAndLeavesItWorking) {
  ListScene scene;
  auto& table = scene.ShowList<QVPooledUITable>("table");
  table.Populate(NumbersBelow(1), [](Label&, int) {});
  // The filling runs inside UpdateCells, so the exception comes out here and not from Populate.
  EXPECT_THROW(table.UpdateCells(), Mistake);
  table.Populate(NumbersBelow(1), [&](SceneObject&, int) { table.RemoveAll(); });
  EXPECT_THROW(table.UpdateCells(), std::logic_error);

  table.Populate(NumbersBelow(20), NameCell);
  // Nine are two more than the region would give, and they are there without a frame.
  table.PrePopulateCells(9);
  EXPECT_EQ(NamesIn(table), "0 1 2 3 4 5 6 7 8");
  EXPECT_NE(scene.MistakeIn("<column><QVPooledUITable/></column>"), "");
}

}  // namespace
}  // namespace vorn
