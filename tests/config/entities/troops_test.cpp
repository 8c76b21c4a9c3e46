/*
 * Checks rules about troops: class extensions, selectors, the lines of an identity, experience and
 * power, and the way of an owned troop through the workshop. The later tests share a scout with
 * levels 0 to 3, whose required experience is ten times the level. Owned troops carry little more
 * than an id, their experience and a start time, and the rest is looked up in the GameData. One
 * test also reads the captured log, because a gap in the levels is reported there and doesn't stop
 * the sum.
 */
#include "config/entities/troops.h"

#include <gtest/gtest.h>

#include "config/entities/small_config.h"
#include "config/entities/troop_progress.h"
#include "foundation/logging/captured_log.h"
#include "records/net/model.h"
#include "records/record.h"

namespace vorn {
namespace {

using std::chrono::milliseconds;
using std::chrono::seconds;

TEST(TroopClass, SwitchesAnExtensionOffWithSomeValues) {
  config::TroopClass troopClass;
  for (const char* value : {"1", "yes", "0", "false", ""}) {
    // The extension is listed twice to show that the first entry decides: a first value of "0"
    // switches it off despite the "1" after it.
    troopClass.extensions = {{"transformOnRoute", value}, {"transformOnRoute", "1"}};
    EXPECT_EQ(HasExtension(&troopClass, "transformOnRoute"), *value == '1' || *value == 'y')
        << value;
    // A key has to match as a whole, not just as a prefix.
    EXPECT_FALSE(HasExtension(&troopClass, "transform"));
  }
}

TEST(Troops, MatchASelector) {
  config::GameConfig game;
  Add(game.troopClasses, "warrior");
  Add(game.troopClasses, "gunner");
  AddTroopLine(game, "scout");
  AddTroop(game, "scout", 3);
  const GameData data(std::move(game));
  const struct {
    const char* troopClass;
    int32_t min, max;
    bool matches;
  } cases[] = {{"", 1, 3, true},
               {"warrior", 3, 4, true},
               {"gunner", 3, 3, false},
               {"gone", 3, 3, true},
               {"warrior", 4, 9, false}};
  for (const auto& [troopClass, min, max, matches] : cases) {
    config::TroopSelector selector;
    selector.troopClass_id = troopClass;
    selector.troopLevel.Ensure().min = min;
    selector.troopLevel->max = max;
    // The selector is not part of the config, so its class id has to be linked to the records by
    // hand. "gone" then leads to no class and, as the table expects, doesn't restrict the
    // selector.
    veskel::Link(selector, data.Root());
    // Both bounds are inclusive: level 3 matches the ranges 1 to 3 and 3 to 4, but not 4 to 9.
    EXPECT_EQ(Matches(&selector, &data.troops[0]), matches) << troopClass << min;
  }
}

TEST(TroopLines, AreTheVisibleAndTheLowestOnesOfAnIdentity) {
  config::GameConfig game;
  for (const int32_t stars : {3, 1, 2, 2}) {
    config::TroopUpgradePath& line = Add(game.troopUpgradePaths, std::to_string(stars));
    line.troopIdentity_id = "scout";
    line.troopStars = stars;
    line.hidden = true;
  }
  Add(game.troopUpgradePaths, "other");
  // This identity stands outside the config, so its lines must be found by its id.
  config::TroopIdentityTemplate scout;
  scout.id = "scout";
  // A troop is hidden as long as all its lines are. One visible line, set below, is enough to show
  // it.
  EXPECT_TRUE(IsTroopHidden(GameData(game), scout));
  game.troopUpgradePaths[2].hidden = false;
  const GameData data(std::move(game));
  EXPECT_FALSE(IsTroopHidden(data, scout));
  EXPECT_EQ(GetMinimumUpgradePath(data, scout, 2), &data.troopUpgradePaths[2]);
  EXPECT_EQ(GetMinimumUpgradePath(data, scout, 4), nullptr);
}

// Levels 0 to 3 of a scout, the last of which takes a minute in the workshop.
config::GameConfig Scouts() {
  config::GameConfig game;
  AddTroopLine(game, "scout");
  for (const int32_t level : {0, 1, 2, 3}) AddTroop(game, "scout", level).xpRequired = 10 * level;
  game.troops[3].troopStage.Ensure().upgradeTimeSeconds = 60;
  return game;
}

TEST(TroopProgress, TakesExperienceForEveryLevel) {
  const CapturedLog log;
  config::GameConfig game = Scouts();
  EXPECT_EQ(GetCumulativeXPRequired(GameData(game), game.troops[0]), 0);
  const GameData data(game);
  // The sum runs over the levels up to the one given: 10 + 20 + 30 = 60.
  EXPECT_EQ(GetCumulativeXPRequired(data, data.troops[3]), 60);
  EXPECT_TRUE(log.Lines().empty());

  // Without level 1 the sum is 20 + 30 = 50, and the missing level is logged once. Level 3 moves
  // to index 2.
  game.troops.erase(game.troops.begin() + 1);
  const GameData gap(game);
  EXPECT_EQ(GetCumulativeXPRequired(gap, gap.troops[2]), 50);
  ASSERT_EQ(log.Lines().size(), 1u);
  EXPECT_NE(log.Lines()[0].find("Missing troop level scout level 1"), std::string::npos);
}

TEST(TroopProgress, StopsAtTheCapsOfItsClass) {
  config::GameConfig game = Scouts();
  Add(game.troopClasses, "warrior");
  Add(game.buildings, "workshop-1");
  Add(game.buildings, "workshop-2");
  for (const int32_t level : {30, 10, 20}) {
    config::TroopUpgradeLimit& limit = Add(game.troopUpgradeLimits, std::to_string(level));
    limit.maxLevel = level;
    limit.troopClass_id = "warrior";
    limit.workshop_id = level == 10 ? "workshop-1" : "workshop-2";
  }
  // This limit has no class. If it counted for warriors, the next cap of level 15 would be 16 and
  // not 20.
  Add(game.troopUpgradeLimits, "other class").maxLevel = 16;
  const GameData data(std::move(game));
  // A copy, because the records in data are constant and the level has to vary.
  config::TroopTemplate troop = data.troops[3];
  // The next cap is the lowest one that is not below the level, so level 10 is its own cap. Beyond
  // the last cap the answer is 0.
  for (const auto& [level, cap] : {std::pair(15, 20), {10, 10}, {31, 0}}) {
    troop.level = level;
    EXPECT_EQ(GetNextCap(data, troop), cap) << level;
  }
  troop.level = 10;
  EXPECT_TRUE(IsTroopAtCap(data, troop, data.GetBuildingById("workshop-1")));
  // The limits of "workshop-2" are 20 and 30, so level 10 is a cap in the first workshop but not
  // here.
  EXPECT_FALSE(IsTroopAtCap(data, troop, data.GetBuildingById("workshop-2")));
  EXPECT_FALSE(IsTroopAtCap(data, troop, nullptr));
}

TEST(TroopProgress, GivesPower) {
  config::GameConfig game = Scouts();
  for (const float boost : {0.1f, 0.255f, -1.0f}) {
    auto& technique = Add(game.techniques, std::to_string(boost));
    technique.techniqueLevels.resize(1);
    technique.techniqueLevels[0].level = 2;
    technique.techniqueLevels[0].offensivePowerBoost = boost;
    game.troopUpgradePaths[0].techniques_id.push_back(technique.id);
  }
  game.troops[1].offensivePower = 100;
  const GameData data(std::move(game));
  // The boosts are not added up: 0.255 alone counts and gives 125.5, cut to 125. The factor 2 is
  // applied before the cut, hence 251 and not 250. A technique level that doesn't exist leaves the
  // power at 100.
  EXPECT_EQ(GetTroopPower(&data.troops[1], 2), 125);
  EXPECT_EQ(GetTroopPower(&data.troops[1], 2, 2), 251);
  EXPECT_EQ(GetTroopPower(&data.troops[1], -1), 100);
}

TEST(OwnedTroops, GoThroughTheWorkshop) {
  const GameData data(Scouts());
  model::TroopLevelTO owned;
  owned.troopId = "scout-2";
  // Level 3 requires 30, so 29 is one short. The requirement comes from the next level, not from
  // the 20 of the troop's own.
  owned.xp = 29;
  EXPECT_FALSE(IsReadyForWorkshop(data, &owned));
  owned.xp = 30;
  EXPECT_TRUE(IsReadyForWorkshop(data, &owned));
  EXPECT_EQ(GetUpgradingFinishTime(data, &owned), kMinDateTime);

  owned.upgradeStageStartTime = 1'000;
  EXPECT_FALSE(IsReadyForWorkshop(data, &owned));
  EXPECT_EQ(IdOf(GetTargetTemplate(data, &owned)), "scout-3");
  const DateTime finish = GetUpgradingFinishTime(data, &owned);
  // The start time is in milliseconds: 1 second plus the 60 of the target level makes 61. The
  // stage counts as finished only after that moment, not at it.
  EXPECT_EQ(finish, DateTime(seconds(61)));
  EXPECT_FALSE(IsUpgradeStageFinished(data, &owned, finish));
  EXPECT_TRUE(IsUpgradeStageFinished(data, &owned, finish + milliseconds(1)));
}

TEST(OwnedTroops, AreLockedAtLevelZeroOrUnknown) {
  const GameData data(Scouts());
  // An id that leads to no troop is treated like level 0, and so is a missing owned troop.
  for (const auto& [id, locked] : {std::pair("scout-0", true), {"scout-1", false}, {"x", true}}) {
    model::TroopLevelTO owned;
    owned.troopId = id;
    EXPECT_EQ(IsLocked(data, &owned), locked) << id;
  }
  EXPECT_TRUE(IsLocked(data, nullptr));
}

}  // namespace
}  // namespace vorn
