/*
 * Checks what a selection holds, in which order, and when it tells of a change, then how a second
 * tap widens it along a line of walls. Changes are counted through a subscription, so a call that
 * alters nothing must leave the count alone. The order of the ids matters in the comparisons, as
 * it shows which building was tapped and which were added.
 */
#include "sim/home/editor/building_selection.h"

#include <gtest/gtest.h>

#include "sim/home/editor/edited_home.h"
#include "sim/world/entity/entity_status.h"

namespace vorn {
namespace {

// The bases are built before the members, so the editor exists when selection is bound to it.
struct ThreeMortars : testing::Test, EditedHome {
  ThreeMortars()
      : EditedHome(Standing(1, "mortar-1", 10, 10) + Standing(2, "mortar-1", 14, 10) +
                   Standing(3, "mortar-1", 18, 10)) {}

  BuildingSelection& selection = Editor().Selection();
  int changes = 0;
  Subscription counter = selection.changed.Subscribe([this] { ++changes; });
};

TEST_F(ThreeMortars, ASelectionTellsOfChangesOnly) {
  EXPECT_FALSE(selection.Select(nullptr));
  EXPECT_TRUE(selection.Select(At(1)));
  EXPECT_TRUE(selection.AddSelection(At(2)));
  EXPECT_FALSE(selection.Select(At(2)));
  EXPECT_EQ(Selected(), (std::vector{1, 2}));
  EXPECT_EQ(changes, 2);

  // Building 2 was selected already and stays ahead of 3. Dropping 1 and adding 3 tells of a
  // single change.
  selection.SetSelections(std::vector{At(3), At(2)});
  EXPECT_EQ(Selected(), (std::vector{2, 3}));
  EXPECT_FALSE(At(1)->Selectable()->Selected());
  EXPECT_TRUE(At(3)->Selectable()->Selected());
  EXPECT_EQ(changes, 3);
}

// Of 700 points, 658 is low enough to be healed on selection and 670 is not, so the limit lies
// between the two.
TEST_F(ThreeMortars, SelectingHealsOneThatIsHurt) {
  At(1)->Status().SetHealth(658);
  At(2)->Status().SetHealth(670);
  selection.Select(At(1));
  selection.Select(At(2));
  EXPECT_EQ(At(1)->Status().Health(), 700);
  EXPECT_EQ(At(2)->Status().Health(), 670);
}

TEST_F(ThreeMortars, TheSelectionFollowsAnUpgradeAndDropsWhatIsGone) {
  Select({1, 2, 3});
  changes = 0;
  At(1)->Building()->DebugUpgrade();
  At(2)->Remove();
  Tick();
  // The upgraded building has moved to the end of the order, and the upgrade and the removal are
  // told of as one change.
  EXPECT_EQ(selection.Selections(), (std::vector{At(3), At(1)}));
  EXPECT_EQ(changes, 1);
}

TEST(AutoMultiSelector, ASecondTapSelectsAStraightRunUpToItsCorner) {
  std::string layout = Standing(6, "fence-1", 15, 11);
  for (int id = 1; id <= 5; ++id) layout += Standing(id, "fence-1", 10 + id, 10);
  EditedHome home(layout);
  home.Select({2});

  EXPECT_TRUE(home.Editor().Reselect(home.At(2)));
  EXPECT_EQ(home.Selected(), (std::vector{2, 3, 4, 1}));
  EXPECT_TRUE(home.Editor().Reselect(home.At(4)));
  // The tapped fence goes to the front, the others keep their order and 5, newly reached, comes
  // last. Fence 6 lies round the corner and stays out, so a third tap finds nothing more.
  EXPECT_EQ(home.Selected(), (std::vector{4, 2, 3, 1, 5}));
  EXPECT_FALSE(home.Editor().Reselect(home.At(4)));
}

// Walls whose corners lie 3 tiles apart count as joined. Wall 1 is the corner, because 4 stands
// beside it in y, and is left out; wall 5 starts 4 tiles from the gate's corner and isn't reached.
TEST(AutoMultiSelector, LargeWallsThatAreJoinedAcrossAGapAreOneLineUpToItsCorner) {
  EditedHome home(Standing(1, "wall-1", 10, 10) + Standing(2, "wall-1", 13, 10) +
                  Standing(3, "gate-1", 16, 10) + Standing(4, "wall-1", 10, 13) +
                  Standing(5, "wall-1", 20, 10));
  home.Tick();
  home.Select({3});
  EXPECT_TRUE(home.Editor().Reselect(home.At(3)));
  EXPECT_EQ(home.Selected(), (std::vector{3, 2}));
}

}  // namespace
}  // namespace vorn
