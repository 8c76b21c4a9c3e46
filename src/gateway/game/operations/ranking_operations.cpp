// Looking at other players: leaderboards and visits.
#include <algorithm>
#include <optional>
#include <vector>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "gateway/game/contests/alliance_events.h"
#include "gateway/game/contests/elite_mode.h"
#include "gateway/game/contests/raids.h"
#include "gateway/game/operations/operations.h"
#include "gateway/game/platinum_tally.h"
#include "gateway/game/served_player.h"
#include "gateway/game/society/alliances.h"
#include "model/contests/elite_mode_stages.h"

namespace vorn {
namespace {

using config::LeaderboardType;
using PlayerRow = model::PlayerLeaderBoardItemTO;
using AllianceRow = model::AllianceSearchTO;

// ---- Scores; none for who isn't on that board ----

struct Score {
  // What the rows show as their score and what boards are sorted by unless they go by streak. On
  // the elite boards it is honour.
  int32_t first = 0;
  // The day reached in the elite mode, by which the streak boards are sorted. It stays 0 on boards
  // that have just one number.
  int32_t second = 0;
};

// Reads the honour from the resources in the stored profile, so for the asking player it is only
// as fresh as his last Store().
int32_t HonourOf(const model::PlayerTO& player) {
  StoredResources stock;
  stock.Restore(player.profile->resources);
  return stock.Get(config::ResourceType::Honour);
}

// How far he has come in the elite mode: now, or at his best. The gateway's own players are always
// in it, as far as their honour takes them.
std::optional<Score> GetEliteScore(ServedPlayer& player, const gateway::Account& of, bool atBest) {
  // For the gateway's own players, each 40 honour above the threshold stand for one more day.
  constexpr int32_t kHonourOfADay = 40;
  const int32_t honour = HonourOf(*of.player);
  // Whoever hasn't reached day 1 gets no score and so no row, however much honour he has.
  const auto score = [](int32_t points, int64_t day) {
    return day > 0 ? std::optional(Score{points, Saturate(day)}) : std::nullopt;
  };
  if (player.Service().FindOwnPlayer(of.player->profile->clide)) {
    const int64_t above = honour - int64_t{player.Data().Globals().eliteModeHonourThreshold};
    // With a threshold of 4000, honour 4000 is day 1 and 4100 is day 3 (1 + 100 / 40). The test
    // for a negative value is needed because division rounds towards zero: 3999 would otherwise
    // give 1 + 0 and count as day 1.
    return score(honour, above < 0 ? 0 : 1 + above / kHonourOfADay);
  }
  if (!atBest) return score(honour, GetEliteDay(player, of));
  const auto* best =
      Find(of.player->stats, [](const auto& stat) { return stat.id == kBestEliteDayStat; });
  // The present honour may exceed the record: 4600 now beats a record of 4500. Without the stat
  // the day is 0, which keeps him off the board.
  return score(std::max(honour, of.honourRecord), best ? best->sum : 0);
}

std::optional<Score> GetScore(ServedPlayer& player, const gateway::Account& of,
                              LeaderboardType type) {
  using enum LeaderboardType;
  switch (type) {
    case CollectionPointsLeaderboard:
      // Who has no collections still gets a score of 0, so this board has a row for every account.
      // ShowCollections relies on that.
      return Score{of.player->collections ? Saturate(of.player->collections->points) : 0};
    case PlayerHonour:
      return Score{HonourOf(*of.player)};
    case EliteLeaderboard:
    case EliteLeaderboardByStreak:
      return GetEliteScore(player, of, /*atBest=*/false);
    case EliteLeaderboardAllTime:
    case EliteLeaderboardByStreakAllTime:
      return GetEliteScore(player, of, /*atBest=*/true);
    case DailyPlatinum:
    case DailyPlatinumYesterday: {
      // The last argument is how many days back to look. Who won nothing that day isn't listed.
      const int32_t won = GetPlatinumOfDay(player, of, type == DailyPlatinumYesterday ? 1 : 0);
      return won > 0 ? std::optional(Score{won}) : std::nullopt;
    }
    // The types of alliance boards end here too, which leaves their lists of players empty.
    default:
      return std::nullopt;
  }
}

// Decides which boards need no accounts and which ones alliances are scored for. A new type added
// here also needs its own case in the GetScore for alliances, or it would get the sum of
// collection points.
bool IsOfAlliances(LeaderboardType type) {
  using enum LeaderboardType;
  return type == AllianceRank || type == AllianceWarsWon ||
         type == CollectionPointsAllianceLeaderboard;
}

std::optional<int32_t> GetScore(const gateway::AllianceRecord& alliance, LeaderboardType type) {
  if (!IsOfAlliances(type)) return std::nullopt;
  if (type == LeaderboardType::AllianceRank) return Describe(alliance).honor;
  if (type == LeaderboardType::AllianceWarsWon) return alliance.info->warsWon;
  // Summed in 64 bits, as the points of many members together may not fit the 32 bits of a score.
  int64_t points = 0;
  for (const model::AllianceMemberTO& member : alliance.members) points += member.collectionPoints;
  return Saturate(points);
}

// ---- Boards ----

// The best first, and the latest after those who are as good.
template <class Row>
std::vector<Row> Rank(std::vector<Row> rows, int32_t Row::*score = &Row::score) {
  std::ranges::stable_sort(rows, std::greater(), score);
  // Equals don't share a place: scores of 50, 50 and 30 get positions 1, 2 and 3. CutPage and the
  // player's own position use these numbers.
  for (int32_t position = 0; Row & row : rows) row.position = ++position;
  return rows;
}

// The offset is the number of places to skip: offset 10 with count 5 gives positions 11 to 15. The
// rows must have been through Rank, and a count of 0 gives an empty page.
template <class Row>
std::vector<Row> CutPage(const std::vector<Row>& rows, const commands::ReqLeaderboard& page) {
  std::vector<Row> cut;
  for (const Row& row : rows) {
    if (row.position > page.offset && std::ssize(cut) < page.count) cut.push_back(row);
  }
  return cut;
}

// Of each of the boards. For all that are of players every account is read once.
std::vector<std::vector<PlayerRow>> RankPlayers(
    ServedPlayer& player, const std::vector<commands::ReqLeaderboard>& pages) {
  // One board for each page at the same index, even where it stays empty, since MakePages pairs
  // them by index.
  std::vector<std::vector<PlayerRow>> boards(pages.size());
  if (std::ranges::all_of(pages, IsOfAlliances, &commands::ReqLeaderboard::type)) return boards;
  const auto add = [&](const gateway::Account& each) {
    for (size_t i = 0; i < pages.size(); ++i) {
      const std::optional<Score> score = GetScore(player, each, pages[i].type);
      if (!score) continue;
      const model::ProfileTO& profile = *each.player->profile;
      boards[i].push_back({.clide = profile.clide,
                           .playerName = profile.name,
                           .score = score->first,
                           .alliance = each.player->alliance,
                           .player = Introduce(player.society, *each.player),
                           .score2 = score->second});
    }
  };
  player.ForEachOther(add);
  // Brings the stored player up to date before add reads him, since the scores come from the
  // account and not from the live user.
  player.Store();
  add(player.account);
  for (size_t i = 0; i < pages.size(); ++i) {
    // These boards are sorted by days, but their rows still show honour as the score and the days
    // as score2.
    const bool isByStreak = pages[i].type == LeaderboardType::EliteLeaderboardByStreak ||
                            pages[i].type == LeaderboardType::EliteLeaderboardByStreakAllTime;
    boards[i] = Rank(std::move(boards[i]), isByStreak ? &PlayerRow::score2 : &PlayerRow::score);
  }
  return boards;
}

// Empty for a board of players, since GetScore then gives no score for any alliance.
std::vector<AllianceRow> RankAlliances(const ServedPlayer& player, LeaderboardType type) {
  std::vector<AllianceRow> rows;
  for (const gateway::AllianceRecord& alliance : player.society.alliances) {
    const std::optional<int32_t> score = GetScore(alliance, type);
    if (score) rows.push_back({.alliance = Describe(alliance), .score = *score});
  }
  return Rank(std::move(rows));
}

// Ranks players and alliances for each page. A type is scored for only one of the two, so the
// other list is empty and just one of the blocks below can set the player's position.
std::vector<model::LeaderboardDataTO> MakePages(
    ServedPlayer& player, const std::vector<commands::ReqLeaderboard>& pages) {
  std::vector<model::LeaderboardDataTO> boards;
  for (const std::vector<PlayerRow>& players : RankPlayers(player, pages)) {
    // The number of boards made so far is the index of this page, so it must be read before
    // emplace_back raises it.
    const commands::ReqLeaderboard& page = pages[boards.size()];
    model::LeaderboardDataTO& board = boards.emplace_back();
    board.type = page.type;
    board.items = CutPage(players, page);
    // Searched in the whole ranking and not in the page that was cut, so he learns his place even
    // when the page doesn't reach him.
    if (const auto* own = Find(players, [&](auto& row) { return row.clide == player.Clide(); })) {
      board.myPosition = own->position;
      board.myItem = *own;
    }
    const std::vector<AllianceRow> alliances = RankAlliances(player, page.type);
    board.allianceItems = CutPage(alliances, page);
    const Membership membership = FindMembership(player);
    if (const auto* own = Find(alliances, [&](const AllianceRow& row) {
          // The membership is tested first because there is no alliance to read without one; the
          // position then keeps its default.
          return membership && row.alliance->id == membership.alliance->info->id;
        })) {
      board.myPosition = own->position;
      board.myAllianceItem = *own;
    }
  }
  return boards;
}

commands::RespLeaderboard ShowLeaderboard(ServedPlayer& player,
                                          const commands::ReqLeaderboard& page) {
  // One page goes in and one board comes out, so front() has something to return.
  return {.leaderboard = MakePages(player, {page}).front()};
}

commands::RespLeaderboardDashboard ShowDashboard(ServedPlayer& player,
                                                 const commands::ReqLeaderboardDashboard&) {
  constexpr int32_t kRowsOfATile = 3;
  if (!player.Data().leaderboardConfig) return {};
  std::vector<commands::ReqLeaderboard> pages;
  for (const auto& tile : player.Data().leaderboardConfig->leaderboards) {
    if (tile.enabled) pages.push_back({.type = tile.type, .count = kRowsOfATile});
  }
  return {.leaderboards = MakePages(player, pages)};
}

commands::RespCollectionsOverview ShowCollections(ServedPlayer& player,
                                                  const commands::ReqCollectionsOverview&) {
  player.User();  // his points are counted when he is stored
  // The boards come back in the order of these pages: players first, then alliances. The player's
  // own item is read unchecked below, which holds because every account has a score on the first
  // board.
  const auto boards =
      MakePages(player, {{.type = LeaderboardType::CollectionPointsLeaderboard},
                         {.type = LeaderboardType::CollectionPointsAllianceLeaderboard}});
  return {.collectionsOverview = model::CollectionsOverviewTO{
              .points = boards[0].myItem->score,
              .worldRank = boards[0].myPosition,
              .allianceRank = boards[1].myPosition,
              .totalNumberOfAlliances = std::ssize(player.society.alliances)}};
}

// ---- Events ----

const liveconfig::PointsEvent* FindEvent(const ServedPlayer& player, const std::string& eventId) {
  return Find(player.Service().Live().pointsEvents,
              [&](const auto& event) { return event.id == eventId; });
}

// Its members with what each has done; the others are known to the client.
model::LeaderboardDataTO RankMembers(ServedPlayer& player, const gateway::AllianceRecord& alliance,
                                     LeaderboardType type, std::vector<PlayerRow> rows) {
  // Fills in the player's details for accounts that have a row; accounts that contributed nothing
  // are passed over.
  const auto introduce = [&](const model::PlayerTO& each) {
    PlayerRow* row = Find(rows, [&](auto& by) { return by.clide == each.profile->clide; });
    if (row) row->player = Introduce(player.society, each);
  };
  player.ForEachOther([&](const gateway::Account& other) { introduce(*other.player); });
  // ForEachOther leaves out the asking player, so he is introduced separately, from his freshly
  // stored state.
  introduce(player.Store());
  for (PlayerRow& row : rows) {
    const auto* member =
        Find(alliance.members, [&](const auto& each) { return each.clide == row.clide; });
    // A contributor who is no longer a member keeps his row and score, but gets no name here.
    if (member) row.playerName = member->name;
    row.alliance = Describe(alliance);
  }
  return {.type = type, .items = Rank(std::move(rows))};
}

commands::RespPointsEventContributionLeaderboard ShowContributions(
    ServedPlayer& player, const commands::ReqPointsEventContributionLeaderboard& request) {
  const gateway::AllianceRecord* alliance = FindAlliance(player.society, request.allianceId);
  const liveconfig::PointsEvent* event = FindEvent(player, request.eventId);
  if (!alliance || !event) return {};
  std::vector<PlayerRow> rows;
  for (const EventScore& score : ListEventScores(player, *alliance, *event, player.nowMs)) {
    // The battles are only shown: RankMembers sorts by points, and equal points stay in the order
    // of the list.
    rows.push_back({.clide = score.clide, .score = score.points, .score2 = score.battles});
  }
  return {RankMembers(player, *alliance, LeaderboardType::PointsEventLeaderboard, std::move(rows))};
}

commands::RespRaidBaseDamageContributionLeaderboard ShowRaidDamage(
    ServedPlayer& player, const commands::ReqRaidBaseDamageContributionLeaderboard& request) {
  const Membership own = FindMembership(player);
  // Null without an alliance as well as when no damage is found for that event and base; both give
  // an empty reply.
  const auto* damage =
      own ? FindRaidDamage(*own.alliance, request.eventId, request.baseId) : nullptr;
  if (!damage) return {};
  constexpr float kWhole = 10'000;  // in hundredths of a percent
  std::vector<PlayerRow> rows;
  for (const gateway::RaidDamage& by : *damage) {
    // A share of 0.2534 becomes 2534, that is 25.34 percent. Whole numbers let the rows use the
    // same integer score as the other boards.
    rows.push_back(
        {.clide = by.clide, .score = RoundToEvenInt(by.share * kWhole), .score2 = by.battles});
  }
  return {RankMembers(player, *own.alliance, LeaderboardType::AllianceRaidBaseDamageLeaderboard,
                      std::move(rows))};
}

commands::RespAlliancePointsEventLeaderboard ShowTiers(
    ServedPlayer& player, const commands::ReqAlliancePointsEventLeaderboard& request) {
  commands::RespAlliancePointsEventLeaderboard reply;
  const liveconfig::PointsEvent* event = FindEvent(player, request.eventId);
  if (!event) return reply;
  const Membership own = FindMembership(player);
  // The last rank to show: offset 10 and count 5 give 15, so ranks 11 to 15. A count of 0 or less
  // means all the rest. The sum is made in 64 bits so that a large offset can't overflow.
  const int32_t end =
      request.count > 0 ? Saturate(int64_t{request.offset} + request.count) : INT32_MAX;
  for (int32_t rank = 0;
       const AllianceScore& score : RankAlliancesInEvent(player, *event, player.nowMs)) {
    // Counted before the entries without an alliance are skipped, so these keep their places and
    // those behind them don't move up.
    ++rank;
    if (!score.alliance) continue;
    const int32_t tier = FindEventTier(*event, rank);
    // Tiers are counted from 0 inside and from 1 for the client, so 0 becomes 1. A rank without a
    // tier is always -1.
    const int32_t tierNumber = tier < 0 ? -1 : tier + 1;
    const model::AllianceLeaderboardEntryTO entry{Describe(*score.alliance), score.points};
    // Stands before the cut of the page, so his own entry is found at any rank. The alliances are
    // compared by address, so both pointers must lead to the same record.
    if (request.returnMyPosition && own && own.alliance == score.alliance) {
      reply.playerEntry = model::MyAllianceLeaderboardEntryTO{entry, rank, tierNumber};
    }
    if (rank <= request.offset || rank > end) continue;
    // A new group starts when the tier changes from one shown rank to the next. If ranks 1 to 3
    // are tier 1 and the page starts at rank 3, its first group holds just that one alliance.
    if (reply.tiers.empty() || reply.tiers.back().tierNumber != tierNumber) {
      reply.tiers.push_back({.tierNumber = tierNumber});
    }
    reply.tiers.back().alliances.push_back(entry);
  }
  return reply;
}

// Without a player for an unknown one.
commands::RespVisitPlayer ShowPlayer(ServedPlayer& player, const commands::ReqVisitPlayer& visit) {
  // He gets his own stored state as it is, while another player passes through ShowToVisitor
  // first.
  if (visit.clide == player.Clide()) return {.player = player.Store()};
  std::optional<model::PlayerTO> other = player.FindOther(visit.clide);
  if (!other) return {};
  return {.player = ShowToVisitor(std::move(*other))};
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
  // The bodies of this request are named contributionLeaderboard, without the prefix that the
  // request type has.
  operations.Answer(ReqRepType::PointsEventContributionLeaderboard, &Req::contributionLeaderboard,
                    &Resp::contributionLeaderboard, ShowContributions);
  operations.Answer(ReqRepType::RaidBaseDamageContributionLeaderboard,
                    &Req::raidBaseDamageContributionLeaderboard,
                    &Resp::raidBaseDamageContributionLeaderboard, ShowRaidDamage);
  operations.Answer(ReqRepType::AlliancePointsEventLeaderboard,
                    &Req::alliancePointsEventLeaderboard, &Resp::alliancePointsEventLeaderboard,
                    ShowTiers);
  operations.Answer(ReqRepType::VisitPlayer, &Req::visitPlayer, &Resp::visitPlayer, ShowPlayer);
}

}  // namespace vorn
