/*
 * Checks which battles the log lists, how the log dialog treats a lost defence, and what happens
 * when a replay can't be played. Battle makes a result that passes for recorded, and the tests
 * then spoil one property at a time. The dialog tests run in a WorldScene, because the home world
 * is paused while the log is open.
 */
#include <gtest/gtest.h>

#include "config/game_data.h"
#include "model/rewards/user_records.h"
#include "screens/battle/log/battle_log_dialog.h"
#include "screens/battle/replay/replay_attack.h"
#include "session/session.h"
#include "sim/world/engine_version.h"
#include "view/support/world_scene.h"
#include "view/travel/scene_transitions.h"

namespace vorn {
namespace {

using Type = config::BattleType;

model::BattleResultTO Battle(std::string id, uint64_t timestamp, Type type = Type::BTPvP) {
  model::BattleResultTO battle;
  battle.battleId = std::move(id);
  battle.timestamp = timestamp;
  battle.type = type;
  // A battle counts as recorded when its replay has at least one input, so an empty one is enough.
  battle.replay.Ensure().inputs.emplace_back();
  return battle;
}

TEST(BattleLog, ListsOnlyBattlesBetweenTwoPlayersThatCanBeWatchedTheNewestFirst) {
  // War, event and raid fall out by their type, "level" by its campaign and "unrecorded" by its
  // empty replay. The last timestamp is above 2,147,483,647, so an order that squeezed the
  // difference into 32 bits would put "new" behind "old".
  std::vector<model::BattleResultTO> battles = {
      Battle("old", 1), Battle("war", 2, Type::BTWar), Battle("event", 3, Type::BTPointEvent),
      Battle("raid", 4, Type::BTAllianceRaid), Battle("level", 5), Battle("unrecorded", 6),
      // A month later.
      Battle("new", 2'600'000'000)};
  battles[4].campaignId = "first-light";
  battles[5].replay->inputs.clear();

  std::string ids;
  for (const auto& battle : ListLoggedBattles(battles)) ids += battle.battleId + " ";
  EXPECT_EQ(ids, "new old ");
}

TEST(BattleLog, SaysThatAReplayOfOtherRulesCannotBeWatched) {
  WorldScene scene;
  scene.ShowHome();
  model::BattleResultTO defence = Battle("lost", Online().NowMs() - 60'000);
  defence.attackerName = "Wick";
  defence.attackerWon = true;
  // The engine version fits and the config version is one behind, so the difference in config
  // alone must be enough to refuse the replay.
  defence.replay->engineVersion = Constants::BATTLE_ENGINE_VERSION;
  defence.replay->configVersion = Data().WorldConfig().battleConfigVersion - 1;
  User().Records().recentDefences = {defence};
  EXPECT_EQ(BattleLogDialog::CountNewDefences(), 1);

  BattleLogDialog::Show(/*startWithDefence=*/true);
  scene.RunSeconds(1);
  // Opening the log on its defence side is what marks the defence as seen.
  EXPECT_EQ(BattleLogDialog::CountNewDefences(), 0);
  EXPECT_EQ(scene.TextOf("enemyName"), "Wick");
  EXPECT_EQ(scene.TextOf("statusName"), "You lost");
  EXPECT_TRUE(PrimaryWorld()->Paused());

  scene.Tap("replayButton");
  scene.RunSeconds(1);
  EXPECT_EQ(scene.TextOf("headline"), "Too long ago");
  scene.ui.CloseAllDialogs();
  scene.RunSeconds(1);
  // The pause belongs to the open log and must end with it, or home would stand still.
  EXPECT_FALSE(PrimaryWorld()->Paused());
}

TEST(StartReplayAttack, LiftsTheCurtainAndSaysSoWhenNoReplayComes) {
  WorldScene scene;
  // The session has to hold the transitions before the replay starts, as the last check asks
  // whether one is still under way.
  Session::Instance().Keep<SceneTransitions>(Session::Instance());
  scene.ShowHome();
  StartReplayAttack({.id = {"somebody", "gone", Type::BTPvP}});
  scene.RunSeconds(1);
  // A result of 0 means that the text begins with these words; what follows them is left open.
  EXPECT_EQ(scene.TextOf("body").find("That needs a connection"), 0u);
  EXPECT_FALSE(Scenes().TravellingOrTransitioning());
}

}  // namespace
}  // namespace vorn
