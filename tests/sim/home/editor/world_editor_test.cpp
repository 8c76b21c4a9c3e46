/*
 * Follows whole edits of a base from the first drag to a commit or a cancel, and checks places,
 * gold and what the server was told. Moves are reported together when they are committed, while a
 * purchase reaches the server by its own call and doesn't count as a report. A commit needs all
 * buildings on the ground and the inventory empty; a cancel takes buildings back to where they
 * stood but keeps what was bought. Where a purchase needs an answer, a fake player holds it back
 * so that the base can change in between.
 */
#include "sim/home/editor/world_editor.h"

#include <gtest/gtest.h>

#include "foundation/logging/captured_log.h"
#include "model/context/player_ui.h"
#include "sim/home/editor/edited_home.h"
#include "sim/world/space/placement.h"

namespace vorn {
namespace {

using config::ResourceType;

// The loaded ids are 1 to 6, so the first building added in a test gets 7 and the next 8. Another
// building here would shift the numbers that the tests expect.
struct EditedBase : testing::Test, EditedHome {
  EditedBase()
      : EditedHome(Standing(1, "castle-2", 20, 20) + Standing(2, "vault-1", 26, 20) +
                   Standing(3, "mortar-1", 10, 10) + Standing(4, "wall-1", 10, 30) +
                   Standing(5, "wall-1", 12, 30) + Standing(6, "drone-pad-1", 30, 30)) {}

  int32_t Gold() const { return user.resources.Get(ResourceType::Gold); }

  struct SlowPlayer : PlayerUi {
    void ShowRequirement(const RequirementDialogData&, std::function<void(bool)> given) override {
      // Kept instead of answered, so a test can change the base between question and answer. A
      // second question would replace the first.
      answer = std::move(given);
    }
    std::function<void(bool)> answer;
  };
  SlowPlayer& AskSlowly() {
    context.ports.ui = std::make_unique<SlowPlayer>();
    return static_cast<SlowPlayer&>(*context.ports.ui);
  }

  WorldEditor& editor = Editor();
  // Copied once the base class has loaded and refilled the home, so both values are those from
  // before the test's own edits.
  const Corners before = known;
  const int32_t goldBefore = Gold();
};

TEST_F(EditedBase, ACommitReportsOnceWhatStandsElsewhere) {
  Drag({3, 4}, {0, 3});
  Drag({5}, {0, 5});
  Drag({5}, {0, -5});
  // Buildings 3 and 4 stand elsewhere. Building 5 went five tiles away and came back, so it
  // doesn't count: places are compared, not drags.
  EXPECT_EQ(editor.GetNumberOfChanges(), 2);

  editor.CommitEditMode();
  EXPECT_EQ(reports, 1);
  EXPECT_EQ(known.at(3), std::pair(10.f, 13.f));
  EXPECT_FALSE(Editing().Active());
  EXPECT_TRUE(Selected().empty());
}

TEST_F(EditedBase, NothingIsCommittedWhileSomethingFloatsOrIsPutAside) {
  // The mortar ends at (20, 20), on the castle, and floats. Putting it aside clears the ground but
  // fills the inventory, which blocks the second commit just as well.
  Drag({3}, {10, 10});
  editor.CommitEditMode();
  PutAside({3});
  editor.CommitEditMode();
  EXPECT_TRUE(Editing().Active());
  EXPECT_EQ(reports, 0);
}

TEST_F(EditedBase, ACancelPutsAllBackAndReportsNothing) {
  PutAside({4});
  // Wall 5 now stands at (10, 30), where 4 belongs, and the placeholder below takes the mortar's
  // corner (10, 10). The cancel therefore has to clear these places before it can put anything
  // back.
  Drag({5}, {-2, 0});
  Drag({3}, {10, 10});
  Tick(20);
  editor.StartPlacement(Kind("mortar-1"), {10, 10});

  EXPECT_TRUE(editor.CancelEditMode());
  EXPECT_EQ(Standings(), before);
  EXPECT_EQ(reports, 0);
  EXPECT_EQ(Gold(), goldBefore);
}

TEST_F(EditedBase, WhatFindsNoRoomAtACancelIsStillWritten) {
  PutAside({4});
  // Fills the free tiles one by one until no 1 by 1 place is left, so wall 4 can't return. The
  // fences go straight into the world, past the editor.
  while (const auto place = FindFreeSpaceToFit(World(), {0, 0}, {1, 1})) {
    World().Factory().Add(Kind("fence-1"), *World().DefensiveOwner(),
                          World().Factory().GenerateId(), place->ToVector3());
  }
  EXPECT_FALSE(editor.CancelEditMode());
  EXPECT_TRUE(Written().contains(4));
}

TEST_F(EditedBase, APlaceholderIsBoughtWhereItStandsAtTheCommit) {
  std::vector<std::string> sounds;
  const Subscription ear =
      context.events.sound.Subscribe([&](const std::string& sound) { sounds.push_back(sound); });
  editor.StartPlacement(Kind("wall-1"), {14, 14});
  editor.SetMultiSelectMode(true);
  EXPECT_FALSE(editor.MultiSelectMode());
  editor.Mover().StartMoving({});
  editor.Mover().UpdateMoving({1, 2, 0});
  EXPECT_EQ(Gold(), goldBefore);

  // The move is still open here, so the commit itself has to set the placeholder down: (14, 14)
  // plus (1, 2) gives (15, 16).
  editor.CommitEditMode();
  EXPECT_EQ(TileOf(7), (TilePosition{15, 16}));
  EXPECT_EQ(Gold(), goldBefore - 50);
  // The purchase went through StartBuilding, and no older building was moved.
  EXPECT_EQ(reports, 0);
  EXPECT_EQ(sounds, std::vector<std::string>{"construction_start"});
}

TEST_F(EditedBase, BuildMoreExtendsTheRowAndACancelAlsoTakesBackWhatTheServerWasTold) {
  Drag({3}, {0, 3});
  Select({5});
  ASSERT_TRUE(editor.CanBuildMore());
  // The row has walls at x = 10 and 12, so the next one goes to (14, 30). It is bought at once and
  // isn't a change to be committed; the one change counted is the mortar's.
  editor.BuildMore();
  EXPECT_EQ(Selected(), std::vector{7});
  EXPECT_EQ(editor.GetNumberOfChanges(), 1);
  Drag({3}, {0, 3});

  editor.CancelEditMode();
  EXPECT_EQ(TileOf(7), (TilePosition{14, 30}));
  EXPECT_EQ(TileOf(3), (TilePosition{10, 10}));
  // This holds only if the server has the mortar at (10, 10) again, whatever it was told during
  // the edit, and knows the new wall at (14, 30).
  EXPECT_EQ(Standings(), known);
}

// While a mortar waits as a placeholder, selecting a wall doesn't allow one more wall. With a wall
// as the placeholder, one more piece can be built.
TEST_F(EditedBase, OneMorePieceBuysNothingElse) {
  editor.StartPlacement(Kind("mortar-1"), {14, 14});
  Select({5});
  EXPECT_FALSE(editor.CanBuildMore());
  editor.StartPlacement(Kind("wall-1"), {14, 14});
  EXPECT_TRUE(editor.CanBuildMore());
}

TEST_F(EditedBase, WhatIsPlacedIsBuiltWhenTheBuildersPadIsBack) {
  editor.StartPlacement(Kind("bolt-tower-1"), {14, 14});
  PutAside({4, 6});
  editor.Inventory().PlaceInventoryBuildingOnCanvas(Kind("wall-1"), {10, 20, 0}, false);
  // The drone pad is still put aside when this starts, so it has to be back before the tower can
  // be built.
  EXPECT_TRUE(editor.AutoResolveAndCommit());
  ASSERT_TRUE(At(7));
  EXPECT_EQ(TileOf(7), (TilePosition{14, 14}));
}

TEST_F(EditedBase, AStoreThatIsPutAsideKeepsItsContents) {
  PutAside({2});
  Select({5});
  editor.BuildMore();
  // Exactly the wall's price is gone. Had the gold been cut down to what fits without the vault,
  // more would be missing.
  EXPECT_EQ(Gold(), goldBefore - 50);
}

TEST_F(EditedBase, APurchaseThatWaitsForAnAnswerFindsAnotherPlaceIfItsOwnIsTaken) {
  SlowPlayer& player = AskSlowly();
  // 40 is 10 short of the wall's price of 50, so the purchase has to ask before it can go on.
  user.resources.Set(ResourceType::Gold, 40);
  user.resources.Set(ResourceType::Premium, 100);

  editor.TryBuy(Kind("wall-1"), {10, 14});
  EXPECT_EQ(context.transactionId, "");
  // Moves the mortar to (10, 14), the very place the wall was meant for. The commit then ends the
  // edit, so the answer arrives outside of one and the purchase starts a new one.
  Drag({3}, {0, 4});
  editor.CommitEditMode();
  player.answer(true);

  ASSERT_TRUE(At(7));
  EXPECT_TRUE(At(7)->Selectable()->IsValid());
  EXPECT_TRUE(Editing().Active());
}

TEST_F(EditedBase, WallsOfOneLevelAreUpgradedTogether) {
  for (const auto& ids : {std::vector{4}, {4, 3}}) {
    Select(ids);
    EXPECT_FALSE(editor.CanBatchUpgrade());
  }
  editor.StartPlacement(Kind("wall-1"), {14, 14});
  editor.Selection().AddSelection(At(4));
  EXPECT_FALSE(editor.CanBatchUpgrade()) << "one of them isn't bought yet";
  editor.CancelEditMode();

  Select({4, 5});
  // Too little for both walls, and with the home's usual player the upgrade leaves the gold alone.
  // Later the slow player agrees, and the premium resource covers what the 399 don't.
  user.resources.Set(ResourceType::Gold, 399);
  editor.PerformBatchUpgrade();
  EXPECT_EQ(Gold(), 399);

  SlowPlayer& player = AskSlowly();
  user.resources.Set(ResourceType::Premium, 100);
  editor.PerformBatchUpgrade();
  editor.Selection().ClearSelection();  // as a dialog does that opens
  // The selection is empty by now, so the upgrade must have remembered its walls from when it
  // asked.
  player.answer(true);
  EXPECT_EQ(Gold(), 0);
  EXPECT_EQ(At(4)->TemplateAsBuilding()->id, "wall-2");
  EXPECT_EQ(At(5)->TemplateAsBuilding()->id, "wall-2");
}

TEST_F(EditedBase, ABuildingComesBackFromTheInventoryWithItsWorkAndUnderThePointer) {
  At(3)->Building()->StartUpgrade(&Kind("mortar-2"));
  PutAside({1, 3});
  ASSERT_EQ(Editing().InventoryItems().size(), 1u);  // the castle stays

  // The pointer holds the building by its center: a mortar is 3 tiles wide, so 21.5 - 1.5 puts its
  // corner at 20. That is on the castle, so it floats.
  editor.Inventory().PlaceInventoryBuildingOnCanvas(Kind("mortar-1"), {21.5f, 21.5f, 0}, true);
  editor.Mover().StopMoving();
  EXPECT_EQ(TileOf(3), (TilePosition{20, 20}));
  EXPECT_EQ(Floating(), std::vector{3});
  EXPECT_EQ(At(3)->Building()->UpgradeTarget(), &Kind("mortar-2"));
}

TEST(WorldEditor, WithoutRoomTheEditGoesOnAndNothingIsLost) {
  const CapturedLog log;
  EditedHome home(Standing(1, "hall-1", 10, 10) + Standing(2, "wall-1", 20, 4));
  home.PutAside({1});
  // The wall goes to (21, 21), inside the 24 by 24 tiles from (10, 10) that the hall needs.
  home.Drag({2}, {1, 17});
  // True doesn't mean that the edit was committed: without room for the hall it stays active, and
  // the hall stays in the inventory.
  EXPECT_TRUE(home.Editor().AutoResolveAndCommit());
  EXPECT_TRUE(home.Editing().Active());
  EXPECT_EQ(home.Editing().InventoryItems().size(), 1u);

  EXPECT_TRUE(home.Editor().CancelEditMode()) << "the wall's way back makes room";
  EXPECT_EQ(home.Standings(), home.known);
}

TEST_F(EditedBase, TheBaseIsWrittenAsItWasBeforeTheEditAndWithWhatWasBoughtSince) {
  Drag({5}, {-2, 10});
  PutAside({3, 4});
  // Wall 5 has been dragged away to (10, 40), so its old place is free in the edited world but not
  // in the base from before the edit.
  editor.TryBuy(Kind("wall-1"), {12, 30});
  editor.TryBuy(Kind("wall-1"), {40, 40});
  editor.StartPlacement(Kind("mortar-1"), {14, 14});
  ASSERT_EQ(TileOf(7), (TilePosition{12, 30}));

  // In the written base wall 5 is back at (12, 30), so the new wall 7 can't be there too and gets
  // another place, while 8 keeps its own. The mortar placeholder isn't bought and is left out.
  Corners written = before;
  written[7] = {-2, -2};  // a world of that base finds room for it
  written[8] = {40, 40};
  EXPECT_EQ(Written(), written);
  EXPECT_TRUE(Editing().Active());
}

}  // namespace
}  // namespace vorn
