/*
 * Checks how an alliance merges server data by its modification time, keeps perks unique across
 * configs, and stays apart from snapshots of itself.
 */
#include "model/alliance/alliance.h"

#include <gtest/gtest.h>

#include "model/alliance/alliance_player.h"

namespace vorn {
namespace {

class AllianceTest : public testing::Test, public AlliancePlayer {};

TEST_F(AllianceTest, TakesOnlyNews) {
  alliance.PopulateFromTO({.id = "amber",
                           .name = "Amber Hall",
                           .perkIds = {"hall-1"},
                           .level = 5,
                           .warsWon = 3,
                           .modifyTime = 100,
                           .verification = model::VerificationType::Verified,
                           .motdTimestamp = 7});
  // 99 is older than the 100 already known, so the whole record is dropped, honor included.
  alliance.PopulateFromTO({.id = "amber", .name = "Old", .honor = 9, .modifyTime = 99});
  EXPECT_EQ(alliance.UniqueName(), "Amber Hall");
  EXPECT_EQ(alliance.info.honor, 0);

  // An equal time is accepted. Fields left out here, such as perks and wars won, keep their former
  // values.
  alliance.PopulateFromTO(
      {.id = "amber", .name = "New", .nameId = 3, .level = 3, .modifyTime = 100});
  EXPECT_EQ(alliance.UniqueName(), "New#3");
  EXPECT_EQ(alliance.Level(), 3);
  EXPECT_EQ(alliance.Perks().GetIds(), std::vector<std::string>{"hall-1"});
  const model::AllianceTO written = alliance.PopulateToTO();
  EXPECT_EQ(written.level, 5);  // fame is never lost
  EXPECT_EQ(written.warsWon, 3);
  EXPECT_EQ(written.motdTimestamp, 7);
  EXPECT_EQ(written.verification, model::VerificationType::Verified);
}

TEST_F(AllianceTest, HasEachPerkOnceAfterNewConfig) {
  const model::AllianceTO to = {.id = "amber", .perkIds = {"hall-1"}};
  alliance.PopulateFromTO(to);
  // The content is the same but the perk objects are new, so telling them apart by address would
  // list "hall-1" twice.
  const GameData newer(AllianceGame());
  context.SetData(newer);
  alliance.PopulateFromTO(to);
  EXPECT_EQ(alliance.Perks().GetIds().size(), 1u);
  // The newer data dies with this function, before the fixture does, so the shared data must be
  // put back.
  context.SetData(Data());
}

TEST_F(AllianceTest, ASnapshotIsNotTheRegistrys) {
  auto snapshot = Alliance::MakeSnapshot(context, {.id = "amber", .name = "Copy"});
  const std::weak_ptr<Alliance> handle = snapshot->Handle();
  EXPECT_EQ(context.Alliances().Get("amber")->Name(), "Amber Hall");
  // Get only looks up; unlike GetOrCreate it does not create the alliance.
  EXPECT_EQ(context.Alliances().Get("violet"), nullptr);
  // The handle is weak, so it does not keep the snapshot alive.
  snapshot.reset();
  EXPECT_TRUE(handle.expired());
}

}  // namespace
}  // namespace vorn
