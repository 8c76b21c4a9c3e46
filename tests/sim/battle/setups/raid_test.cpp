/*
 * Attacks a raid base that earlier battles have already damaged, and checks points, time limit,
 * resuming and experience. Raid extends the small base with a bastion and a wall; MakeSetup
 * combines that layout with recorded health and the expiry of the lock, and Attack builds the
 * world from it. The tests then set a building's health directly and read the points from the
 * setup or the result. Time comes from the client's own clock, which a test moves by hand.
 */
#include <gtest/gtest.h>

#include "sim/battle/restored_battle.h"
#include "sim/battle/setups/attacks/raid_world_setup.h"
#include "sim/battle/setups/results/building_health.h"
#include "sim/battle/setups/setup_queries.h"
#include "sim/battle/setups/small_client.h"
#include "sim/battle/world_attacker_state.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;

// The small base (600 and 300), a bastion of four health bars (1100 in all), and a wall.
struct Raid : SmallClient {
  // The argument becomes the divisor in the settings: 1100 / 275 gives the bastion four bars,
  // while 0 stands for no divisor. The offset of 30 seconds ends a battle that long before the
  // lock expires.
  explicit Raid(int healthPerBar = 275)
      : SmallClient(
            R"(
          entityCommonTemplates { id: "c.wall" tags: "wall" }
          buildingUpgradePaths { id: "u.wall" entityCommon_id: "c.wall" }
          buildings { id: "b.wall" base_entity { hp: 50 } width: 1 height: 1
                      buildingUpgradePath_id: "u.wall" }
          buildings { id: "b.bastion" base_entity { hp: 1100 } multipleHealthBars: true xpReward: 400
                      width: 2 height: 2 defensiveValue: 1 mana: 1 buildingUpgradePath_id: "u.tower" }
          factionConfigs { id: "raid" }
          campaignLevels { id: "crater" overrideCanvas_id: "raid" }
          allianceRaidBaseConfig { id: "base" name: "zone-name" level_id: "crater" })",
            fmt::format("raidGlobalHPDisplayDivisor: {} raidBattleTroopSelectTimerOffset: 30",
                        healthPerBar)) {}

  RaidWorldSetup& Attack(float tower, float bastion) {
    return Build(MakeSetup(tower, bastion, now + 100s));
  }
  // Each health entry gives the building's id, what is left and the full amount. Id 99 is not in
  // the layout, so its 7 must not enter any total.
  std::unique_ptr<RaidWorldSetup> MakeSetup(float tower, float bastion, DateTime lockExpiry) {
    const auto opponent = Opponent("battleType: BattleType_BTAllianceRaid", kSmallBase + R"(
        entities { type: LayoutEntityType_Building id: 3 entityId: "b.bastion" x: 5 y: 30 building {} }
        entities { type: LayoutEntityType_Building id: 4 entityId: "b.wall" x: 5 y: 5 building {} })");
    return RaidWorldSetup::Create(
        host, opponent,
        {.base = FromText<liveconfig::AllianceRaidBase>("templateId: 'base' reward { amount: 10 }"),
         .buildingHealth =
             {{1, 600, 600}, {2, tower, 300}, {3, bastion, 1100}, {4, 50, 50}, {99, 7, 7}},
         .lockExpiry = lockExpiry});
  }
};

TEST(RaidBattle, BeginsWithTheDamageOfEarlierAttacksAndPaysForWhatItAdds) {
  Raid raid;
  const RaidWorldSetup& setup = raid.Attack(0, 1000);
  EXPECT_TRUE(IsRaidCanvas(setup));
  EXPECT_EQ(raid.Building(3).Health(), 1000);
  EXPECT_EQ(raid.world->AttackerState()->Mana(), 0);  // none for the tower, which fell before
  // The castle's 600, the tower's 300 and the bastion's 1100. The wall's 50 and the entry with the
  // unplaced id are left out.
  EXPECT_EQ(GetTotalBaseHealth(setup), 2000);
  EXPECT_EQ(setup.GetEventPointsRemainingToWin(), 8);  // 1600 of 2000
  raid.Deploy("t.mel");
  // A building that had no health left is taken out of the world and can't be attacked again.
  EXPECT_EQ(raid.world->Entities().GetEntityById(2), nullptr);

  raid.Building(3).SetHealth(990);
  // Points are counted in thousandths. The 10 health lost are 0.5% of 2000, which is 0.05 of the
  // reward of 10, or 50.
  EXPECT_EQ(setup.GetEventPointsOnWin(*raid.world), 50);
  EXPECT_EQ(setup.GetDisplayEventPointsOnWin(*raid.world), 1);  // rather than 0.05

  // Now 250 of 2000 are gone, which is 12.5%. Destruction is cut to a whole 12, but the points
  // keep the fraction: 1.25 of 10, or 1250.
  raid.Building(3).SetHealth(750);
  raid.Retreat();
  const model::BattleResultTO result = raid.Result();
  EXPECT_EQ(result.destruction, 12);  // 12.5
  EXPECT_EQ(result.deltaEventPoints, 1250);
  EXPECT_EQ(result.defenderName, setup.ZoneNameTranslation());
  EXPECT_EQ(raid.calls, (Calls{"start b7", "save raid"}));
  EXPECT_FALSE(HasLine(raid.log.Lines(), "outside TileWorld engine"));
}

TEST(RaidBattle, EndsBeforeTheLockOnTheBaseDoes) {
  Raid raid;
  raid.Attack(300, 1100);
  // The lock lasts 100 seconds and the battle must end 30 before it, so at 69 it may still wait
  // and at 70 it is over, even though no troop has landed.
  raid.now += 69s;
  raid.Tick();
  EXPECT_EQ(raid.Director().Stage(), BattleDirectorStage::NotStarted);
  raid.now += 1s;
  raid.Tick();
  EXPECT_EQ(raid.Director().Stage(), BattleDirectorStage::Finished);
}

TEST(RaidBattle, KeepsWhatItHadDoneWhenItIsResumedTooLateToGoOn) {
  Raid raid;
  raid.Attack(300, 1100);
  raid.Deploy("t.mel");
  raid.Tick(100);
  raid.Deploy("t.gun");
  // Taken as a copy, because the world it comes from is replaced inside the loop while its replay
  // is still needed.
  const model::BattleResultTO before = raid.Result();
  // Without any points the comparison in the loop would hold for a battle that had lost its
  // progress.
  ASSERT_GT(before.deltaEventPoints, 0);

  for (const auto left : {31s, 29s}) {  // the battle ends 30 s before the lock
    auto setup = raid.MakeSetup(300, 1100, raid.now + left);
    setup->previousProgress = before.replay;
    raid.world = CreateRestoredWorld(std::move(setup));
    // Checked before the next tick, so the points must come from replaying the progress and not
    // from further fighting.
    EXPECT_EQ(raid.Result().deltaEventPoints, before.deltaEventPoints);
    raid.Tick();
    EXPECT_EQ(raid.Director().Stage() == BattleDirectorStage::Finished, left == 29s);
  }
}

TEST(RaidBattle, ExperienceGoesByBuildingsOrByHealthBars) {
  // With bars counted, the bastion's 400 are 100 for each of four. Going from 1100 to 500 leaves
  // two, hence 200. A bar begun counts as a whole one: 276 are two bars and 275 are one. Without
  // bars only a ruin pays, and a win pays for what still stands, unless untouched buildings are
  // withheld.
  const struct {
    const char* name;
    bool perBar, withhold;
    int healthPerBar;
    float bastionBefore, bastionAfter;
    bool castleFalls;
    int32_t xp;
  } cases[] = {
      {"a survivor gives nothing", false, false, 275, 1100, 500, false, 0},
      {"a ruin gives all", false, false, 275, 10, 0, false, 400},
      {"two bars broken", true, false, 275, 1100, 500, false, 200},
      {"the last two bars", true, false, 275, 276, 0, false, 200},
      {"the last bar", true, false, 275, 275, 0, false, 100},
      {"one bar without a divisor", true, false, 0, 1100, 0, false, 400},
      // The castle's 30 are two bars, of which it pays one.
      {"a win", true, false, 275, 1100, 1100, true, 15 + 400},
      {"a win, less what wasn't touched", false, true, 275, 1100, 1100, true, 30},
      {"a win with a broken bar", false, true, 275, 1100, 500, true, 30 + 400},
  };
  for (const auto& test : cases) {
    Raid raid(test.healthPerBar);
    raid.SetFeature(ClientFeatureType::AllianceRaidMultipleHealthBars, true);
    raid.SetFeature(ClientFeatureType::GiveXpPerHeatlhBar, test.perBar);
    raid.SetFeature(ClientFeatureType::RemoveXpForNotDestroyedRaidBuildings, test.withhold);
    // The tower starts in ruins so that its experience doesn't enter the expected sums.
    const RaidWorldSetup& setup = raid.Attack(0, test.bastionBefore);
    raid.Deploy("t.mel");
    // One hit breaks one bar at most.
    raid.Building(3).SetHealth((test.bastionBefore + test.bastionAfter) / 2);
    // The second of two hits: from 1100 the first leaves 800, which is three bars, and this one
    // 500, which is two. A single hit would count one bar too few.
    raid.Building(3).SetHealth(test.bastionAfter);
    if (test.castleFalls) raid.Building(1).SetHealth(0);
    raid.Tick(2);
    EXPECT_EQ(setup.CalculateDestructionXP(*raid.world, test.castleFalls), test.xp) << test.name;
  }
}

}  // namespace
}  // namespace vorn
