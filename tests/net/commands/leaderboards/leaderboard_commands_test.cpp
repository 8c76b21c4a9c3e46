/*
 * Checks how leaderboard pages are requested, how their outcome reaches the model and what mocked
 * play shows in place of a server. Against a scripted server the tests read the queued message or
 * answer it by hand. In mocked play the replies are generated, and the results can be read once
 * Flush has run.
 */
#include "net/commands/leaderboards/leaderboard_commands.h"

#include <gtest/gtest.h>

#include "model/context/player_actions.h"
#include "net/support/test_client.h"

namespace vorn {
namespace {

using config::LeaderboardType;

TEST(LeaderboardCommands, APageWithoutACountLeavesItToTheMessage) {
  TestClient client;
  // A count of -1 means not given, so the field keeps the default of its message: 20 here, but 0
  // for the points event below.
  GetLeaderboardCommand::Request(client.Online(), LeaderboardType::PlayerHonour, {40, -1});
  EXPECT_EQ(client.Last().leaderboard->offset, 40);
  EXPECT_EQ(client.Last().leaderboard->count, 20);
  GetPointsEventTierLeaderboard::Request(client.Online(), "fair", {40, -1}, true);
  EXPECT_EQ(client.Last().alliancePointsEventLeaderboard->count, 0);
  EXPECT_TRUE(client.Last().alliancePointsEventLeaderboard->returnMyPosition);
}

TEST(LeaderboardCommands, TheModelHearsOfEachRequestOnceWhateverComesOfIt) {
  TestClient client;
  std::vector<int32_t> heard;
  const auto ask = [&] {
    return client.Context().Actions().RequestEventContributions(
        client.User(), "amber", "fair", [&](const model::LeaderboardDataTO* board) {
          // Null stands for a reply without a board and for a lost connection alike, and is noted
          // as -1. The callback has to come exactly once in either case, or a waiting screen would
          // hang or be filled twice.
          heard.push_back(board ? board->myPosition : -1);
        });
  };
  Subscription pending = ask();
  client.Answer("contributionLeaderboard { leaderboard { myPosition: 4 } }");
  pending = ask();
  client.Answer("contributionLeaderboard {}");
  pending = ask();
  client.GoOffline();
  EXPECT_EQ(heard, (std::vector{4, -1, -1}));
}

TEST(LeaderboardCommands, MockedPlayMakesThemUp) {
  TestClient client({.editConfig =
                         [](config::GameConfig& game) {
                           game.leaderboardConfig.Ensure().leaderboards.emplace_back().type =
                               LeaderboardType::CollectionPointsAllianceLeaderboard;
                         },
                     .start = Start::Mocked});
  OnlineState& online = client.Online();
  const auto alliances = GetLeaderboardCommand::Request(
      online, LeaderboardType::CollectionPointsAllianceLeaderboard, {20, 2});
  const auto beyond =
      GetLeaderboardCommand::Request(online, LeaderboardType::PlayerHonour, {95, 10});
  const auto dashboard = GetLeaderboardDashboardCommand::Request(online);
  const auto tiers = GetPointsEventTierLeaderboard::Request(online, "fair", {.offset = 7}, true);
  client.Flush();

  const auto& second =
      *alliances.Response()->leaderboard->leaderboard->allianceItems.at(1).alliance;
  // Entries are numbered by offset plus index: 20 + 1 gives 21. In the same way the tier page with
  // offset 7 names its entry at index 4 with 11.
  EXPECT_EQ(second.name, "Alliance 21");
  EXPECT_EQ(second.warsWon, 43827);
  // A page that starts at 95 lies past the generated entries and comes back empty, not as an
  // error.
  EXPECT_TRUE(beyond.Response()->leaderboard->leaderboard->items.empty());
  EXPECT_EQ(dashboard.Response()->leaderboardDashboard->leaderboards.at(0).items.at(2).position, 3);
  const auto& board = *tiers.Response()->alliancePointsEventLeaderboard;
  EXPECT_EQ(board.tiers.at(2).alliances.at(4).alliance->name, "No Rank Set11");
  EXPECT_EQ(board.playerEntry->rank, 30);
}

}  // namespace
}  // namespace vorn
