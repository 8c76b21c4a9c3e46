// Looking at other players: leaderboards and visits.
#include <algorithm>
#include <optional>
#include <vector>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "gateway/game/operations/operations.h"
#include "gateway/game/served_player.h"
#include "gateway/game/society/alliances.h"

namespace vorn {
namespace {

using config::LeaderboardType;
using PlayerRow = model::PlayerLeaderBoardItemTO;
using AllianceRow = model::AllianceSearchTO;

// ---- Scores; none on the boards of contests, where nobody stands yet ----

std::optional<int32_t> GetScore(const model::PlayerTO& player, LeaderboardType type) {
  if (type == LeaderboardType::CollectionPointsLeaderboard) {
    return player.collections ? Saturate(player.collections->points) : 0;
  }
  if (type != LeaderboardType::PlayerHonour) return std::nullopt;
  StoredResources stock;
  stock.Restore(player.profile->resources);
  return stock.Get(config::ResourceType::Honour);
}

std::optional<int32_t> GetScore(const gateway::AllianceRecord& alliance, LeaderboardType type) {
  if (type == LeaderboardType::AllianceRank) return Describe(alliance).honor;
  if (type != LeaderboardType::CollectionPointsAllianceLeaderboard) return std::nullopt;
  int64_t points = 0;
  for (const model::AllianceMemberTO& member : alliance.members) points += member.collectionPoints;
  return Saturate(points);
}

// ---- Boards ----

// The best first, and the latest after those who are as good.
template <class Row>
std::vector<Row> Rank(std::vector<Row> rows) {
  std::ranges::stable_sort(rows, std::greater(), &Row::score);
  for (int32_t position = 0; Row & row : rows) row.position = ++position;
  return rows;
}

template <class Row>
std::vector<Row> CutPage(const std::vector<Row>& rows, const commands::ReqLeaderboard& page) {
  std::vector<Row> cut;
  for (const Row& row : rows) {
    if (row.position > page.offset && std::ssize(cut) < page.count) cut.push_back(row);
  }
  return cut;
}

std::vector<PlayerRow> RankPlayers(ServedPlayer& player, LeaderboardType type) {
  std::vector<PlayerRow> rows;
  const auto add = [&](const model::PlayerTO& each) {
    const std::optional<int32_t> score = GetScore(each, type);
    if (!score) return;
    const model::ProfileTO& profile = *each.profile;
    PlayerRow& row = rows.emplace_back(PlayerRow{profile.clide, profile.name, *score});
    row.alliance = each.alliance;
    row.player.Ensure().profile = model::ProfileTO{.clide = profile.clide,
                                                   .name = profile.name,
                                                   .faction = profile.faction,
                                                   .nameId = profile.nameId,
                                                   .flag = profile.flag,
                                                   .level = profile.level};
  };
  player.ForEachOther(add);
  add(player.Store());
  return Rank(std::move(rows));
}

std::vector<AllianceRow> RankAlliances(const ServedPlayer& player, LeaderboardType type) {
  std::vector<AllianceRow> rows;
  for (const gateway::AllianceRecord& alliance : player.society.alliances) {
    const std::optional<int32_t> score = GetScore(alliance, type);
    if (score) rows.push_back({.alliance = Describe(alliance), .score = *score});
  }
  return Rank(std::move(rows));
}

model::LeaderboardDataTO MakePage(ServedPlayer& player, const commands::ReqLeaderboard& page) {
  model::LeaderboardDataTO board{.type = page.type};
  const std::vector<PlayerRow> players = RankPlayers(player, page.type);
  board.items = CutPage(players, page);
  if (const auto* own = Find(players, [&](auto& row) { return row.clide == player.Clide(); })) {
    board.myPosition = own->position;
    board.myItem = *own;
  }
  const std::vector<AllianceRow> alliances = RankAlliances(player, page.type);
  board.allianceItems = CutPage(alliances, page);
  const Membership membership = FindMembership(player.society, player.Clide());
  if (const auto* own = Find(alliances, [&](const AllianceRow& row) {
        return membership && row.alliance->id == membership.alliance->info->id;
      })) {
    board.myPosition = own->position;
    board.myAllianceItem = *own;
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
  const auto alliances =
      MakePage(player, {.type = LeaderboardType::CollectionPointsAllianceLeaderboard});
  return {.collectionsOverview = model::CollectionsOverviewTO{
              .points = board.myItem->score,
              .worldRank = board.myPosition,
              .allianceRank = alliances.myPosition,
              .totalNumberOfAlliances = std::ssize(player.society.alliances)}};
}

// Without a player for an unknown one.
commands::RespVisitPlayer ShowPlayer(ServedPlayer& player, const commands::ReqVisitPlayer& visit) {
  if (visit.clide == player.Clide()) return {.player = player.Store()};
  std::optional<model::PlayerTO> other = player.FindOther(visit.clide);
  if (!other) return {};
  // A visitor has no business with these.
  other->profileExtra = nullptr;
  other->inventory = nullptr;
  other->snsPreference = nullptr;
  return {.player = std::move(*other)};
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
