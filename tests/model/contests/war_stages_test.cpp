/*
 * Tests the rules of a war: counting attacks and points, choosing the next node, finding the
 * winner, and what the alliance hears at each stage. Most tests begin with a fight already loaded
 * for the player "me" of the alliance amber against basalt, with a gate and a keep to take in that
 * order. Attacks change the progress at once on the client, while UpdatePlayerProgress brings the
 * server's figures. The progress and the stage are then read directly, and the announcements
 * through LookUp.
 */
#include "model/contests/war_stages.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "config/language/written_texts.h"
#include "foundation/logging/captured_log.h"
#include "model/contests/contest_fixture.h"
#include "model/contests/finished_pvp_battle.h"
#include "model/notifications/notifications_manager.h"
#include "records/net/base_ops.h"

namespace vorn {
namespace {

// A player whose war is already in its fighting stage. The state is loaded, not told live, so the
// tests begin without an announcement of it.
struct PlayerAtWar : ContestPlayer {
  PlayerAtWar() { Load(State("war", "fight", kWarProgress)); }
  WarContestStage& War() { return Contests().War(); }

  // In the order in which the commands do it.
  void Attack(const std::string& node, bool won) {
    War().OnPlayerStartAttackNode(node);
    // Points are scored before the battle is reported as finished. After a loss this step is left
    // out, and the stage learns of it from the result alone.
    if (won) War().ScorePointsForWinningNode(node);
    Contests().OnBattleFinished({.battleId = "b", .contestNodeId = node, .won = won});
  }
};

// Joins the names in the order given, so a comparison checks the order as well as who is listed.
std::string NamesOf(const WarProgress::Players& players) {
  std::string names;
  for (const WarProgress::Player* player : players) names += player->name;
  return names;
}

TEST(WarStages, AttacksAreCountedAheadOfTheServerUntilTheStrikesRunOut) {
  CapturedLog log;
  PlayerAtWar player;
  const WarContestStage& war = player.War();
  // The nodes are taken in order, so the keep is closed until the gate has been won.
  EXPECT_FALSE(war.CanPlayerAttackNode("keep"));

  player.Attack("gate", true);
  // 15 points from the gate, and the next node moves on to the keep without any word from the
  // server.
  EXPECT_EQ(war.FindPlayerProgress()->points, 3 * 5);
  EXPECT_EQ(war.Progress().GetPointsPlayerEarnedForNode("me", "gate"), 3 * 5);
  EXPECT_EQ(war.FindPlayerProgress()->morale, 5);
  EXPECT_EQ(war.GetPlayerNodeToAttack(true)->nodeId, "keep");
  EXPECT_EQ(player.lastTracked.at("pv_contest_sequence"), "1");
  EXPECT_FALSE(player.lastTracked.contains("pv_contest_rank"));  // a tie

  player.Attack("keep", false);
  // The loss costs one point of morale, from 5 to 4, and leaves the points as they are.
  EXPECT_EQ(war.FindPlayerProgress()->losses, 1);
  EXPECT_EQ(war.FindPlayerProgress()->morale, 4);

  player.Attack("keep", true);  // only the server counts a win with the last strike
  EXPECT_EQ(war.FindPlayerProgress()->points, 3 * 5 + 7);
  // The keep's 7 points are added, making 22, but the win itself is not, so the keep remains the
  // player's node. With true nothing is left to attack it with, while false still names it.
  EXPECT_EQ(war.GetPlayerNodeToAttack(true), nullptr);
  EXPECT_EQ(war.GetPlayerNodeToAttack(false)->nodeId, "keep");
  EXPECT_GT(war.Progress().GetPointsPlayerEarnedForNode("me", "keep"), 0);
}

// The attack begins in time but is won when the stage has just expired, and so it scores nothing.
TEST(WarStages, WhatIsWonAfterTheEndNoLongerCounts) {
  PlayerAtWar player;
  player.War().OnPlayerStartAttackNode("gate");
  // Moves the clock exactly to the end, which already counts as over.
  player.now += player.War().GetTimeToExpire();
  player.War().ScorePointsForWinningNode("gate");
  EXPECT_EQ(player.War().FindPlayerProgress()->points, 0);
}

// Every sync brings the past again, from which the chat is rebuilt.
TEST(WarStages, HowAWarEndedStaysInTheChatOfTheAllianceThatFoughtIt) {
  for (const bool hasLeft : {false, true}) {
    ContestPlayer player;
    // The war below is that of amber, so a player who has since joined jade must not find its
    // result in the chat.
    if (hasLeft) {
      player.user.JoinAlliance(player.context.Alliances().GetOrCreate("jade", "Jade"), nullptr);
    }
    commands::RespSync sync;
    for (const char* stage : {"fight", "post"}) {
      commands::NotificationTO& news = sync.historicNotifications.emplace_back();
      // The stage's name serves as the id, which keeps the two notifications apart.
      news.id = stage;
      news.type = commands::NotificationType::ContestStageChange;
      news.contestStateChange = player.State("war", stage, kWarProgress);
    }
    player.context.Notifications().AddFromSync(sync);
    // Past news leaves its chat line but no sound. The fight has no line, so the result is all
    // that remains of the two stages.
    EXPECT_EQ(player.LookUp(), hasLeft ? "" : "'chat-war-lost-tied'");
  }
}

// Checks the count for a cap of 3. With 1 attempt at the gate and 2 strikes the answer is 1, or 3
// - 2, if the node counts as fought, and 2, or 3 - 1, if not. After one win the next node is the
// keep, where the 3 attempts at the gate no longer matter. With 2 wins there is no further node
// and the full 3 are given.
TEST(WarStages, TheStrikesLeftAreThoseForTheNextNode) {
  const WarProgress war(/*strikeCap=*/3);
  const struct {
    const char* player;
    bool isFought;
    int32_t left;
  } cases[] = {
      {"", true, 3},
      {"progress { nodeId: 'gate' attempts: 1 }", false, 2},
      {"progress { nodeId: 'gate' attempts: 1 } strikes: 2", true, 1},
      {"progress { nodeId: 'gate' attempts: 1 } strikes: 2", false, 2},
      {"progress { nodeId: 'gate' attempts: 3 } wins: 1", false, 3},
      {"progress { nodeId: 'gate' attempts: 3 state: WarNodeState_Won }", false, 1},
      {"wins: 2", false, 3},
  };
  // The order of the nodes matters, as the number of wins tells which of them is next.
  const auto side =
      FromText<WarProgress::Side>("nodes { nodeId: 'gate' } nodes { nodeId: 'keep' }");
  for (const auto& test : cases) {
    EXPECT_EQ(war.GetStrikesLeftForNextNode(side, FromText<WarProgress::Player>(test.player),
                                            test.isFought),
              test.left)
        << test.player;
  }
}

TEST(WarStages, ThereIsNoNodeToAttackBeyondTheListOrTheStage) {
  CapturedLog log;
  // The wins point into a list of two nodes. So -1 lies before its first entry and 2 just past its
  // last, and both must give null.
  for (const int wins : {-1, 2}) {
    PlayerAtWar player;
    player.War().UpdatePlayerProgress(FromText<model::WarPlayerProgressUpdateTO>(
        R"(participantId: "amber" playerProgress { clide: "me" wins: )" + std::to_string(wins) +
        "}"));
    EXPECT_EQ(player.War().GetPlayerNodeToAttack(false), nullptr) << wins;
  }
  PlayerAtWar late;
  // The fight lasts an hour, so it has just ended. The gate could be attacked until then.
  late.now += std::chrono::hours(1);
  EXPECT_EQ(late.War().GetPlayerNodeToAttack(false), nullptr);
  EXPECT_FALSE(late.War().CanPlayerAttackNode("gate"));
}

TEST(WarStages, AStageThatIsOverOrWasSeenIsNotAnnounced) {
  CapturedLog log;
  ContestPlayer player;
  // Began an hour ago and is therefore over when the news arrives. Its start is still heard, but
  // the [war-cry] that a running fight brings is left out.
  player.Live(ContestState("war", "fight", player.now - std::chrono::hours(1)));
  EXPECT_EQ(player.LookUp(), "contest.start");

  player.Live(player.State("war", "waiting"));
  player.Live(player.State("war", "pre"));
  // Marks the current stage as seen before the player looks. The chat lines remain, while [main],
  // which preparation would otherwise bring, does not come.
  player.Contests().War().userHaveSeen = true;
  EXPECT_EQ(player.LookUp(), "'chat-war-waiting' 'chat-war-prep'");
}

// Four live states arrive before the player looks. The chat lines and start sounds of both wars
// are kept in order, but a single [war-cry] follows, for the fight that is still on.
TEST(WarStages, OfTheWarsThatBeganWhileHeWasBusyOnlyTheLastIsAnnounced) {
  ContestPlayer player;
  for (const char* id : {"first", "second"}) {
    for (const char* stage : {"pre", "fight"}) {
      model::ContestTO state = player.State("war", stage);
      // A new id makes the second round another war and not the first one told again.
      state.id = id;
      player.Live(state);
    }
  }
  EXPECT_EQ(player.LookUp(),
            "'chat-war-prep' contest.start 'chat-war-prep' contest.start [war-cry]");
}

TEST(WarStages, TheAllianceHearsHowItsWarHasEnded) {
  CapturedLog log;
  // Equal points are decided by who reached them first: with 480 each, the time 1 beats the time
  // 2. At 0 against 0 neither has a time, and the plain result is told instead of a tie.
  const struct {
    const char *own, *rival, *told;
  } cases[] = {
      {"points: 1020", "points: 1740", "1,020 against 1,740 of Basalt"},
      {"points: 480 lastScoreChangeTS: 1", "points: 480 lastScoreChangeTS: 2", "480 before Basalt"},
      {"points: 480 lastScoreChangeTS: 2", "points: 480 lastScoreChangeTS: 1", "480 after Basalt"},
      {"points: 0", "points: 0", "0 against 0 of Basalt"},
  };
  for (const auto& test : cases) {
    PlayerAtWar player;
    // Texts with placeholders, so that the chat shows which of the three was chosen and which
    // figures were filled in.
    const KeysAsTexts texts(
        WrittenTexts({{"chat-war-result", "[points] against [rivalPoints] of [rival]"},
                      {"chat-war-won-tied", "[points] before [rival]"},
                      {"chat-war-lost-tied", "[points] after [rival]"}}));
    // Takes away whatever waits from before, so that the first answer below holds the end of the
    // war alone.
    player.LookUp();
    // Tells the end of the war live with the given score for amber. The rival is written first, so
    // the player's own side has to be found by its alliance and not by its place.
    const auto hear = [&](const char* own) {
      player.Live(player.State("war", "post",
                               fmt::format(R"(warProgress {{
            warProgressItems {{ alliance {{ id: "basalt" name: "Basalt" }} {} }}
            warProgressItems {{ alliance {{ id: "amber" name: "Amber" }} {} }} }})",
                                           test.rival, own)));
      return player.LookUp();
    };
    EXPECT_EQ(hear(test.own), fmt::format("contest.end '{}'", test.told));
    // The same score told again is no news. The next line changes it to 2,000, as a battle that
    // ends late would, and the corrected result is told.
    EXPECT_EQ(hear(test.own), "");
    EXPECT_NE(hear("points: 2000").find("2,000 against"), std::string::npos) << "a late battle";
  }
}

TEST(WarStages, TellWhoStandsWhere) {
  CapturedLog log;
  PlayerAtWar player;
  // A reference, so the attack below shows in it without asking for the progress again.
  const WarProgress& progress = player.War().Progress();
  EXPECT_EQ(player.War().GetRivalWarNodes().size(), 2u);  // not those of the namesake
  EXPECT_EQ(player.War().GetRivalAlliance()->Id(), "basalt");
  EXPECT_EQ(NamesOf(progress.GetPlayersAtNode("gate")), "Me");
  EXPECT_EQ(NamesOf(progress.GetPlayersWonAtNode("gate")), "Pal");
  EXPECT_EQ(NamesOf(progress.GetPlayersFoughtAtNode("gate")), "Pal");
  player.Attack("gate", false);
  // Even a lost battle puts the player among those who fought at the node, ahead of Pal.
  EXPECT_EQ(NamesOf(progress.GetPlayersFoughtAtNode("gate")), "MePal");

  EXPECT_EQ(progress.GetPointsPlayerEarnedForNode("pal", "gate"), 2 * 5);
  EXPECT_EQ(progress.GetPointsPlayerEarnedForNode("me", "gate"), 0);
  // Pal has won the gate, so just the 7 points of the keep are left for him.
  EXPECT_EQ(progress.GetPossiblePointsRemainingForPlayer("pal"), 7);
  ASSERT_EQ(progress.FindReplaysForNode("gate").size(), 1u);
  EXPECT_EQ(progress.FindReplaysForNode("gate")[0].replayId, "b7");
}

// An update names a player by clide and carries no name, so the name known from before has to be
// kept when his figures change.
TEST(WarStages, NewsOfAPlayerKeepsHisNameAndMayChangeTheWinner) {
  CapturedLog log;
  PlayerAtWar player;
  WarContestStage& war = player.War();
  int updates = 0;
  const Subscription onUpdate = war.progressUpdated.Subscribe([&] { ++updates; });
  const auto tell = [&](const std::string& text) {
    war.UpdatePlayerProgress(FromText<model::WarPlayerProgressUpdateTO>(text));
  };
  EXPECT_EQ(war.GetWinningAlliance()->Id(), "basalt");  // it had its points first

  // Breaks the tie in favour of amber. Two wins are also all the nodes there are, which makes Pal
  // one who has finished.
  tell(R"(participantId: "amber" pointsTotal: 21 playerProgress { clide: "pal" wins: 2 })");
  EXPECT_EQ(war.GetWinningAlliance()->Id(), "amber");
  EXPECT_EQ(NamesOf(WarProgress::GetPlayersWhoFinished(*war.GetProgressOfPlayerAlliance())), "Pal");

  tell(R"(participantId: "amber" pointsTotal: 9)");
  tell(R"(participantId: "basalt" pointsTotal: 8)");
  tell(R"(participantId: "chalk" pointsTotal: 99)");
  EXPECT_EQ(war.GetWinningAlliance(), nullptr);
  // Four messages were told, but the event was raised for three of them.
  EXPECT_EQ(updates, 3);
}

}  // namespace
}  // namespace vorn
