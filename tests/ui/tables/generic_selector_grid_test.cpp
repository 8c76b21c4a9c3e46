/*
 * Checks a selector grid of four columns: where its cells land, and which item a tap reports.
 * Cells are named after their numbers, so a test can find an item's cell and see whether a reused
 * one is up to date.
 */
#include "ui/tables/generic_selector_grid.h"

#include <gtest/gtest.h>

#include "ui/tables/list_scene.h"

namespace vorn {
namespace {

struct SelectorGrid : testing::Test {
  SelectorGrid() {
    scene.Write("item.xml", "<widget height='100'><ButtonSymbol/></widget>");
    grid = scene
               .Show(
                   "<use template='ui/parts/selector_grid' width='424' height='600' "
                   "item='item' columns='4'/>")
               .Get<GenericSelectorGrid>();
  }
  void Fill(int count) {
    grid->Populate(NumbersBelow(count), NameCell, [this](SceneObject& cell, int number) {
      EXPECT_EQ(cell.name, std::to_string(number));
      chosen.push_back(number);
    });
  }
  SceneObject& CellOfItem(int number) const {
    const auto cells = grid->Cells<SceneObject>();
    // The cells stand for consecutive items, so the name of the first gives the offset; at()
    // throws if the item has no cell now.
    return *cells.at(number - std::stoi(cells.front()->name));
  }

  ListScene scene;
  GenericSelectorGrid* grid;
  std::vector<int> chosen;
};

TEST_F(SelectorGrid, CutsItemsIntoRowsBelowTheLeadingCells) {
  grid->leadingCells = {
      [](CellSlot& slot) { slot.Take(Service<Assets>().Load<ObjectTemplate>("cell")); }};
  for (const int count : {12, 10}) {
    Fill(count);
    scene.RunFrames();
    EXPECT_EQ(grid->Rows().NumberOfCells(), 4);
    EXPECT_EQ(std::ssize(grid->Cells<Widget>()), count);
    // Item 9 is in the second column, below the leading row and two rows of items, each 100 high
    // plus a gap of 8.
    EXPECT_EQ(scene.RectOf("9"), (Rect{-212 + 108, 300 - 3 * 108 - 100, 100, 100}));
  }
}

TEST_F(SelectorGrid, ATapTellsTheItemThatACellShowsNow) {
  Fill(1000);
  scene.RunFrames();
  scene.hand.Tap(CellOfItem(5));
  grid->ScrollToItem(702);
  scene.RunSeconds(1);
  scene.hand.Tap(CellOfItem(702));
  EXPECT_EQ(chosen, (std::vector{5, 702}));

  // The refill happens inside the very callback that it replaces, which must survive that.
  grid->Populate(NumbersBelow(8), NameCell, [this](SceneObject&, int) { Fill(3); });
  scene.RunFrames();
  scene.hand.Tap(CellOfItem(7));
  EXPECT_EQ(grid->Cells<Widget>().size(), 3u);

  grid->Populate(NumbersBelow(8), NameCell);
  scene.RunFrames();
  scene.hand.Tap(CellOfItem(1));
  EXPECT_EQ(chosen.size(), 2u);
}

}  // namespace
}  // namespace vorn
