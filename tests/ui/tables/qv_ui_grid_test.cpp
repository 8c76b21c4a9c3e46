/*
 * Checks the plain grid, which makes its cells as soon as it is populated: how they are laid out,
 * that old ones go, and what scroll offset is left after a refill.
 */
#include "ui/tables/qv_ui_grid.h"

#include <gtest/gtest.h>

#include "engine/widgets/text/label.h"
#include "ui/tables/list_scene.h"

namespace vorn {
namespace {

TEST(UiGrid, FillsAnyBoxAtOnceAndLeavesItsBackground) {
  ListScene scene;
  scene.Write("word.xml", "<label width='50'/>");
  auto& grid = *scene
                    .Show(R"(<row name='row' gap='10'><QVUIGrid cell='word'/>
      <sprite id='edge' style='edge'/></row>)")
                    .Get<QVUIGrid>();
  grid.Populate(std::vector<std::string>{"a", "b", "c"}, &Label::SetText);
  const Handle<Label> old = grid.Cells<Label>().back();
  EXPECT_EQ(old->Text(), "c");
  EXPECT_EQ(scene.RectOf("row").width, 170);

  grid.inverted = true;
  grid.Populate(NumbersBelow(2), NameCell);
  EXPECT_EQ(NamesIn(grid), "1 0");
  // Two cells of 50 and a gap of 10 make 110, so the first starts at -55.
  EXPECT_EQ(scene.RectOf("1").x, -55);
  scene.RunFrames();
  EXPECT_FALSE(old);
  EXPECT_TRUE(scene.Object("edge").IsActive());
}

TEST(UiGrid, StaysScrolledAsFarAsTheNextCellsReach) {
  ListScene scene;
  auto& grid = scene.ShowList<QVUIGrid>("grid", "cell='cell' columns='2' empty='why'");
  grid.Populate(NumbersBelow(40), NameCell);
  grid.ScrollToIndex(21, 0);
  EXPECT_EQ(scene.RectOf("21").Center().y, 0);
  // With 21 in the middle the offset is 850. Forty entries keep it, so the last row ends at 300 +
  // 850 - 2190 = -1040. Fourteen are just 760 high, so the view stops at their end, -300; a single
  // row goes back to the top.
  for (const auto& [count, lastBottom] : {std::pair{40, -1040}, {14, -300}, {2, 200}}) {
    grid.Populate(NumbersBelow(count), NameCell);
    scene.RunFrames();
    EXPECT_EQ(scene.RectOf(std::to_string(count - 1)).y, lastBottom);
  }
  EXPECT_FALSE(scene.Object("emptyNote").IsActive());
  grid.Populate(NumbersBelow(0), NameCell);
  EXPECT_TRUE(scene.Object("emptyNote").IsActive());
}

}  // namespace
}  // namespace vorn
