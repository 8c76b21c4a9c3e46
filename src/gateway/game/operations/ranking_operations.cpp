// Looking at other players: leaderboards and visits.
#include <algorithm>
#include <optional>
#include <vector>

#include "config/game_data.h"
#include "foundation/math/rounding.h"
#include "gateway/game/operations/operations.h"
#include "gateway/game/served_player.h"

namespace vorn {
namespace {

using config::LeaderboardType;
using Row = model::PlayerLeaderBoardItemTO;

// Nothing on the boards of alliances and contests, where nobody stands yet.
std::optional<int32_t> GetScore(const model::PlayerTO& player, LeaderboardType type) {
  if (type == LeaderboardType::CollectionPointsLeaderboard) {
    return player.collections ? Saturate(player.collections->points) : 0;
  }
  if (type != LeaderboardType::PlayerHonour) return std::nullopt;
  StoredResources stock;
  stock.Restore(player.profile->resources);
  return stock.Get(config::ResourceType::Honour);
}

// The best first, and he after those who are as good.
std::vector<Row> RankAll(ServedPlayer& player, LeaderboardType type) {
  std::vector<Row> rows;
  const auto add = [&](const model::PlayerTO& each) {
    const std::optional<int32_t> score = GetScore(each, type);
    if (!score) return;
    const model::ProfileTO& profile = *each.profile;
    Row& row = rows.emplace_back(Row{profile.clide, profile.name, *score});
    row.player.Ensure().profile = model::ProfileTO{.clide = profile.clide,
                                                   .name = profile.name,
                                                   .faction = profile.faction,
                                                   .nameId = profile.nameId,
                                                   .flag = profile.flag,
                                                   .level = profile.level};
  };
  player.ForEachOther(add);
  add(player.Store());
  std::ranges::stable_sort(rows, std::greater(), &Row::score);
  for (int32_t position = 0; Row & row : rows) row.position = ++position;
  return rows;
}

model::LeaderboardDataTO MakePage(ServedPlayer& player, const commands::ReqLeaderboard& page) {
  model::LeaderboardDataTO board{.type = page.type};
  for (const Row& row : RankAll(player, page.type)) {
    if (row.position > page.offset && std::ssize(board.items) < page.count) {
      board.items.push_back(row);
    }
    if (row.clide != player.Clide()) continue;
    board.myPosition = row.position;
    board.myItem = row;
  }
  return board;
}

commands::RespLeaderboard ShowLeaderboard(ServedPlayer& player,
                                          const commands::ReqLeaderboard& page) {
  return {.leaderboard = MakePage(player, page)};
}

commands::RespLeaderboardDashboard ShowDashboard(ServedPlayer& player,
                                                 const commands::ReqLeaderboardDashboard&) {
  constexpr int32_t kRowsOfATile = 3;
  commands::RespLeaderboardDashboard dashboard;
  if (!player.Data().leaderboardConfig) return dashboard;
  for (const auto& tile : player.Data().leaderboardConfig->leaderboards) {
    dashboard.leaderboards.push_back(MakePage(player, {.type = tile.type, .count = kRowsOfATile}));
  }
  return dashboard;
}

commands::RespCollectionsOverview ShowCollections(ServedPlayer& player,
                                                  const commands::ReqCollectionsOverview&) {
  player.User();  // his points are counted when he is stored
  const auto board = MakePage(player, {.type = LeaderboardType::CollectionPointsLeaderboard});
  return {.collectionsOverview = model::CollectionsOverviewTO{.points = board.myItem->score,
                                                              .worldRank = board.myPosition}};
}

// Without a player for an unknown one.
commands::RespVisitPlayer ShowPlayer(ServedPlayer& player, const commands::ReqVisitPlayer& visit) {
  commands::RespVisitPlayer reply;
  if (visit.clide == player.Clide()) reply.player = player.Store();
  player.ForEachOther([&](const model::PlayerTO& other) {
    if (other.profile->clide != visit.clide) return;
    reply.player = other;
    // A visitor has no business with these.
    reply.player->profileExtra = nullptr;
    reply.player->inventory = nullptr;
    reply.player->snsPreference = nullptr;
  });
  return reply;
}

}  // namespace

void AddRankingOperations(Operations& operations) {
  using Req = VornServiceReq;
  using Resp = VornServiceResp;
  operations.Answer(ReqRepType::Leaderboard, &Req::leaderboard, &Resp::leaderboard,
                    ShowLeaderboard);
  operations.Answer(ReqRepType::LeaderboardDashboard, &Req::leaderboardDashboard,
                    &Resp::leaderboardDashboard, ShowDashboard);
  operations.Answer(ReqRepType::CollectionsOverview, &Req::collectionsOverview,
                    &Resp::collectionsOverview, ShowCollections);
  operations.Answer(ReqRepType::VisitPlayer, &Req::visitPlayer, &Resp::visitPlayer, ShowPlayer);
}

}  // namespace vorn
