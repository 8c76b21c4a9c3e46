/*
 * Checks the rest that a troop needs after a battle. Battle results bring the time of last use,
 * from which the free functions and the lists of army.troops tell who can fight at army.now. The
 * rest is an option of the game's config.
 */
#include "model/army/troops/return_times.h"

#include <gtest/gtest.h>

#include "model/army/troops/demo_army.h"

namespace vorn {
namespace {

using std::chrono::seconds;

TEST(ReturnTimes, KeepTroopsFromTheNextBattle) {
  const KeysAsTexts texts;
  DemoArmy army;  // all rest for a minute
  const auto* vanguard = DemoGame().GetTroopUpgradePathById("lum-vanguard");
  EXPECT_TRUE(CanTroopBeUsed(army.troops, vanguard));
  EXPECT_EQ(GetTimeWhenAllTroopsAreAvailable(army.troops), army.now);

  int reminders = 0;
  const auto changed = army.context.events.remindersChanged.Subscribe([&] { ++reminders; });
  model::BattleResultTO result;
  // Of a minute's rest, 15 seconds ago leaves 45 and 40 seconds ago leaves 20. The time for all
  // troops is the later one, 45.
  for (const auto& [troopId, ago] : {std::pair("lum-vanguard-1", 15), {"lum-beacon-1", 40}}) {
    model::TroopUseTimeTO& use = result.troopLastUsedTimes.emplace_back();
    use.troopId = troopId;
    use.lastUsedTime = DateTimeToUnixMs(army.now - seconds(ago));
  }
  army.troops.AddReturnTimes(result);
  // One result with two troops sends one event.
  EXPECT_EQ(reminders, 1);
  EXPECT_EQ(TimeRemainingForTroop(army.troops, vanguard), seconds(45));
  EXPECT_EQ(GetTroopUnavailableReasonString(army.troops, vanguard),
            "lum-vanguard needs to rest for 45s");
  EXPECT_EQ(Ids(army.troops.GetTroopsAvailableForBattle()),
            std::vector<std::string>({"lum-mender-1"}));
  EXPECT_EQ(GetTimeWhenAllTroopsAreAvailable(army.troops), army.now + seconds(45));

  // At the exact end of the rest the troop is free again.
  army.now += seconds(45);
  EXPECT_TRUE(CanTroopBeUsed(army.troops, vanguard));
  EXPECT_EQ(army.troops.GetTroopsAvailableForBattle().size(), 3u);

  // Going back makes the vanguard rest once more, so that clearing its time is what frees it.
  army.now -= seconds(45);
  army.troops.ClearTroopReturnTime("lum-vanguard-1");
  EXPECT_TRUE(CanTroopBeUsed(army.troops, vanguard));
}

TEST(ReturnTimes, AreAnOptionOfTheGame) {
  config::GameConfig game;
  EXPECT_FALSE(IsReturnTimeEnabled(GameData(game)));
  EXPECT_TRUE(IsReturnTimeEnabled(DemoGame()));
}

}  // namespace
}  // namespace vorn
