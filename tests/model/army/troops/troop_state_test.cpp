/*
 * Checks the flags that sum up a troop for the screens, the badge for troops that can rise, and
 * the mark for new ones. The state is worked out from a record handed in, together with the
 * player's resources and what the player has viewed, so the table can try levels the army doesn't
 * own.
 */
#include "model/army/troops/troop_state.h"

#include <gtest/gtest.h>

#include "model/army/troops/demo_army.h"
#include "model/profile/user_rooster_data.h"
#include "records/record.h"

namespace vorn {
namespace {

using enum TroopState;

TEST(TroopState, TellsWhatTheScreensShow) {
  DemoArmy army;
  // 15 covers the step to technique level 2 for 10, but not the step to level 3 for 20.
  army.user.resources.SetFrom(
      std::vector<config::Resource>{{config::ResourceType::Spark, 15}});  // for one technique level
  army.SetTroops({"lum-vanguard-1", "lum-beacon-1"});
  // With the vanguard viewed, the flags for new troops appear in the beacon's case alone.
  army.user.RoosterData().SetTroopViewed("lum-vanguard");

  struct Case {
    const char* troopId;
    int32_t xp;
    int32_t techniqueLevel;
    TroopState state;
  };
  // The vanguard's 99 and 100 experience lie on either side of the price of level 2. At level 4
  // enough experience shows as a stage upgrade instead, as the workshop comes next.
  const Case cases[] = {
      {"lum-vanguard-0", 500, 1, StasisLocked},
      {"no-troop", 500, 1, StasisLocked},
      {"lum-vanguard-1", 99, 1, Unlocked | TechniqueUpgradeAvailable},
      {"lum-vanguard-1", 100, 2, Unlocked | Upgradeable},  // the technique costs too much
      {"lum-vanguard-4", 1000, 3, Unlocked | StageUpgradeAvailable | TechniqueMaximum},
      {"lum-vanguard-7", 0, 3, Unlocked | Maximum | TechniqueMaximum},
      {"lum-beacon-7", 0, 3, Unlocked | Maximum | TechniqueMaximum | IsNew | IsAnySiblingNew},
  };
  for (const Case& each : cases) {
    model::TroopLevelTO troop;
    troop.troopId = each.troopId;
    troop.xp = each.xp;
    troop.techniqueLevel = each.techniqueLevel;
    EXPECT_EQ(GetTroopState(army.context, &troop), each.state) << each.troopId << " " << each.xp;
  }
  // No record at all is a state of its own, unlike a locked or unknown troop.
  EXPECT_EQ(GetTroopState(army.context, nullptr), MissingInAction);

  model::TroopLevelTO busy;
  busy.troopId = "lum-vanguard-5";
  // A start time other than 0 is enough to count as busy. Other flags may be set too, so each is
  // tested by itself.
  busy.upgradeStageStartTime = 1;
  busy.assignedBuildingId = 4;
  EXPECT_TRUE(HasState(GetTroopState(army.context, &busy), BusyDoingSomething));
  EXPECT_TRUE(HasState(GetTroopState(army.context, &busy), IsOnDefense));
}

TEST(TroopState, HasABadgeForWhoCanRise) {
  DemoArmy army;
  const auto badge = [&](const char* line) {
    return GetRoosterValue(army.context, DemoGame().GetTroopUpgradePathById(line));
  };
  army.AddXp("lum-vanguard-1", 99);
  EXPECT_EQ(badge("lum-vanguard"), 0);
  // Experience adds up to 99 + 1 = 100, exactly the price, which is enough for the badge.
  army.AddXp("lum-vanguard-1", 1);
  EXPECT_EQ(badge("lum-vanguard"), 1);
  EXPECT_EQ(badge("lum-courier"), 0);  // not owned
}

TEST(TroopState, IsNewUntilTheUserLooksAtTheTroops) {
  DemoArmy army;
  config::TroopUnlockReward reward;
  reward.troopUpgradePath_id = "lum-courier";
  veskel::Link(reward, DemoGame().Root());
  ASSERT_TRUE(army.troops.UnlockTroop(reward));
  EXPECT_TRUE(IsNewlyUnlocked(army.context, "lum-courier-1"));
  // The clock hasn't moved, so the viewing time equals the time of unlocking. An equal time
  // already counts as seen.
  army.user.RoosterData().SetRoosterToCurrentTime(RoosterType::TroopsViewTime);
  EXPECT_FALSE(IsNewlyUnlocked(army.context, "lum-courier-1"));
}

}  // namespace
}  // namespace vorn
