/*
 * Asks for leaderboards: a single one, the dashboard, the contributions to a points event and its
 * tiers. Each request goes through Execute and hands its result back to the caller, keeping
 * nothing. All but the contributions also bring a mockedReply, which builds a response of the same
 * shape from made-up data. The caller can therefore read both kinds in the same way.
 */
#include "net/commands/leaderboards/leaderboard_commands.h"

#include "config/game_data.h"
#include "net/commands/leaderboards/mocked_leaderboards.h"
#include "net/online_state.h"

namespace vorn {
namespace {

using config::LeaderboardType;

// Boards that rank alliances and boards that rank players have separate makers, so the type
// decides which of them fills the one `leaderboard` body.
VornServiceResp MadeUpLeaderboard(OnlineState& online, LeaderboardType type, LeaderboardPage page) {
  const bool ofAlliances = type == LeaderboardType::AllianceRank ||
                           type == LeaderboardType::AllianceWarsWon ||
                           type == LeaderboardType::CollectionPointsAllianceLeaderboard;
  VornServiceResp resp;
  resp.leaderboard.Ensure().leaderboard =
      ofAlliances ? CreateMockedAllianceData(online.Context(), type, page)
                  : CreateMockedData(online.Context(), type, page);
  return resp;
}

VornServiceResp MadeUpDashboard(OnlineState& online) {
  // Each board on the dashboard is asked for with a count of 3.
  constexpr LeaderboardPage kTop{.count = 3};
  VornServiceResp resp;
  auto& boards = resp.leaderboardDashboard.Ensure().leaderboards;
  // Without a leaderboard config the reply still has its dashboard body, only with no boards in
  // it.
  if (!online.Data().leaderboardConfig) return resp;
  // One board for each configured tile, in the order of the config.
  for (const auto& tile : online.Data().leaderboardConfig->leaderboards) {
    const bool ofAlliances =
        tile.type == LeaderboardType::AllianceRank || tile.type == LeaderboardType::AllianceWarsWon;
    boards.push_back(ofAlliances ? CreateMockedAllianceData(online.Context(), tile.type, kTop)
                                 : CreateMockedData(online.Context(), tile.type, kTop));
  }
  return resp;
}

}  // namespace

VornServiceResult GetLeaderboardCommand::Request(OnlineState& online, LeaderboardType type,
                                                 LeaderboardPage page) {
  return online.Execute(
      ReqRepType::Leaderboard,
      [&](VornServiceReq& req) {
        auto& board = req.leaderboard.Ensure();
        board.type = type;
        board.offset = page.offset;
        // A count of 0 or less means that the caller sets no limit, and the field stays unset. A
        // page with offset 20 and count 0 sends the offset alone, while a count of 10 is sent as
        // well.
        if (page.count > 0) board.count = page.count;
      },
      {.mockedReply = [&online, type, page] { return MadeUpLeaderboard(online, type, page); }});
}

VornServiceResult GetLeaderboardDashboardCommand::Request(OnlineState& online) {
  // The request has no parameters, but Ensure is still needed: it puts the empty body in place, by
  // which the request carries its dashboard part.
  return online.Execute(ReqRepType::LeaderboardDashboard,
                        [](VornServiceReq& req) { req.leaderboardDashboard.Ensure(); },
                        {.mockedReply = [&online] { return MadeUpDashboard(online); }});
}

VornServiceResult GetPointsEventContributionLeaderboard::Request(OnlineState& online,
                                                                 const std::string& allianceId,
                                                                 const std::string& eventId) {
  // No mockedReply is given here, so callers can't count on made-up contributions in mocked play.
  return online.Execute(ReqRepType::PointsEventContributionLeaderboard, [&](VornServiceReq& req) {
    auto& board = req.contributionLeaderboard.Ensure();
    board.allianceId = allianceId;
    board.eventId = eventId;
  });
}

VornServiceResult GetPointsEventTierLeaderboard::Request(OnlineState& online,
                                                         const std::string& eventId,
                                                         LeaderboardPage page, bool myPosition) {
  return online.Execute(ReqRepType::AlliancePointsEventLeaderboard,
                        [&](VornServiceReq& req) {
                          auto& board = req.alliancePointsEventLeaderboard.Ensure();
                          board.eventId = eventId;
                          board.offset = page.offset;
                          // Asks for the player's own position along with the page.
                          board.returnMyPosition = myPosition;
                          // As with a single leaderboard, the count is sent only when it is above
                          // 0.
                          if (page.count > 0) board.count = page.count;
                        },
                        {.mockedReply = [&online, page] {
                          // The made-up tiers depend on the offset alone; neither the count nor
                          // `myPosition` changes them.
                          VornServiceResp resp;
                          resp.alliancePointsEventLeaderboard =
                              CreateMockedTiers(online.Context(), page.offset);
                          return resp;
                        }});
}

}  // namespace vorn
