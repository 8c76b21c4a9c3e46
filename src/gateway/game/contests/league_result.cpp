/*
 * Closes a league season for one alliance: its place in the table decides the prizes for its
 * members and its new level and stars, and the wars go into its history. DecideRank only computes
 * the new rank; ChangeLeague writes it into the alliance's info and tells the members, and claimed
 * promotions take the same path. SettleLeague stores the season in the history, while
 * DescribeHistory adds a running one to a copy.
 */
#include "gateway/game/contests/league_result.h"

#include <algorithm>
#include <string>
#include <utility>

#include "config/game_data.h"
#include "config/operations/live_records.h"
#include "foundation/collections/lists.h"
#include "gateway/game/contests/league_season.h"
#include "gateway/game/served_player.h"
#include "gateway/game/society/alliances.h"
#include "gateway/game/society/news.h"
#include "model/contests/leagues.h"
#include "model/contests/reward_buckets.h"
#include "model/requirements/requirements.h"
#include "records/config/meta.h"

namespace vorn {
namespace {

using commands::NotificationType;
using gateway::AllianceRecord;

// ---- The next level ----

struct LeagueRank {
  int32_t level;
  int32_t stars = 0;
  bool hasEarnedNext = false;
};

// The first place fills all stars of the level, the second brings one. The last costs one or, where
// there is none, the level. Full stars lead to the next: at first at once, later by the leader's
// will.
LeagueRank DecideRank(const ServedPlayer& player, const model::AllianceTO& info, size_t place) {
  // With three stars to a level that has neighbours, second place at level 3 with 2 stars gives 3
  // stars and an earned promotion, while last place with 0 stars gives level 2 with 0 stars. At
  // level 1 full stars give level 2 at once, with 0 stars. Where no lower level exists, the clamp
  // turns -1 into 0.
  const auto find = [&](int32_t level) { return FindLeagueLevel(player.Data(), level); };
  const int32_t allStars = find(info.league) ? find(info.league)->maxProgress : 0;
  int32_t stars = info.leagueProgress;
  if (place == 1) stars = allStars;
  if (place == 2) ++stars;
  if (place == LeagueSeason::kAlliances) --stars;
  if (stars < 0 && find(info.league - 1)) return {.level = info.league - 1};
  const bool mayRise = stars >= allStars && find(info.league + 1);
  if (mayRise && info.league <= 1) return {.level = info.league + 1};
  return {info.league, std::clamp(stars, 0, allStars), mayRise};
}

// Everybody there hears of it.
void ChangeLeague(ServedPlayer& player, AllianceRecord& alliance, const LeagueRank& rank,
                  const std::string& contestId) {
  model::AllianceTO& info = *alliance.info;
  // Each std::exchange stores the new value and hands back the old one, so the change names both.
  const commands::AllianceLeagueChangeTO change{
      .newLeague = rank.level,
      .previousLeague = std::exchange(info.league, rank.level),
      .newLeagueProgress = rank.stars,
      .previousLeagueProgress = std::exchange(info.leagueProgress, rank.stars),
      .contestId = contestId,
      .newLeaguePromotionEarned = rank.hasEarnedNext,
      .previousLeaguePromotionEarned =
          std::exchange(info.leaguePromotionEarned, rank.hasEarnedNext)};
  // Grows with each change even if the clock stands still: 500 stored and a live time of 480 give
  // 501, one of 700 gives 700.
  info.modifyTime = std::max<uint64_t>(info.modifyTime + 1, ToLiveTime(player.Now()));
  const auto clides = ListRealMembers(player, alliance);
  Tell(player,
       {.notification = commands::NotificationTO{.type = NotificationType::AllianceLeagueChange,
                                                 .allianceLeagueChange = change},
        .clides = clides});
  Tell(player,
       {.notification = commands::NotificationTO{.type = NotificationType::AllianceInfoUpdated,
                                                 .allianceInfoUpdated = Describe(alliance)},
        .clides = clides});
}

// For his alliance's level.
const config::ContestTemplate* FindOpenLeague(ServedPlayer& player) {
  return Find(player.Data().contests, [&](const config::ContestTemplate& contest) {
    return contest.type == config::ContestType::KingdomLeague &&
           Requirements::Eval(contest.displayRequirements(), {player.User()});
  });
}

// ---- The history ----

// It has two leagues, and the one that runs.
void DropOldest(commands::RespGetRecentAllianceWars& history) {
  auto& leagues = history.pastKingdomLeagueContests;
  if (leagues.size() < 2) return;
  // The wars go first, because they are found by the id of the front league, which the next erase
  // takes away.
  std::erase_if(history.pastAllianceWarContests, [&](const model::ContestTO& war) {
    return war.warProgress->associatedContestId == leagues.front().id;
  });
  leagues.erase(leagues.begin());
}

// Those that have been fought by then.
void AddWars(const ServedPlayer& player, const LeagueSeason& season, int64_t time,
             commands::RespGetRecentAllianceWars& history) {
  history.pastKingdomLeagueContests.push_back(
      {.id = season.record.id, .contestTemplateId = season.contest.id});
  for (const auto& round : season.wars) {
    const War& war = round[0];
    // A war that ends exactly at `time` still counts. The rounds have to be in order of time, as
    // nothing after the first unfinished one is looked at.
    if (time < war.Fighting().end) break;
    model::ContestTO past = DescribeWarStage(player, war, war.stages.back(), time);
    past.warProgress->associatedContestId = season.record.id;
    past.expectedEndTime = war.Fighting().end;
    history.pastAllianceWarContests.push_back(std::move(past));
  }
}

}  // namespace

// To be called once for a season, as a second call would send the prizes and count the wins again.
void SettleLeague(ServedPlayer& player, LeagueSeason& season, const TimedStage& post) {
  const auto table = DescribeTable(player, season, post.start);
  const auto* own =
      Find(table, [&](const auto& entry) { return entry.alliance->id == season.own.info->id; });
  // The third entry gives place 3, so the table must run from the best down and must contain the
  // alliance.
  const auto place = own - table.data() + 1;
  // Whoever joined after the fighting of the last round had begun gets no prize.
  const auto clides = ListRealMembers(player, season.own, season.wars.back()[0].Fighting().start);
  for (const auto& prize : post.stage->stageSuccessfulRewards) {
    if (!prize || !IsEarnedAtRank(*prize, place)) continue;
    for (const std::string& clide : clides) {
      auto& sent = player.society.sentRewards.emplace_back(gateway::SentReward{clide, prize});
      sent.reward->sourceType = config::RewardSourceType::KingdomLeagueReward;
      sent.reward->sourceId = season.contest.id;
    }
  }

  // The wins of all alliances in the table are added here, not just the own one's; one that can't
  // be found any more is skipped.
  for (const model::KLProgressItemTO& each : table) {
    AllianceRecord* alliance = FindAlliance(player.society, each.alliance->id);
    if (alliance) alliance->info->warsWon += each.wins;
  }
  ChangeLeague(player, season.own, DecideRank(player, *season.own.info, place), season.record.id);

  commands::RespGetRecentAllianceWars& history = season.own.history.Ensure();
  DropOldest(history);
  AddWars(player, season, post.start, history);
}

// Stars and the earned promotion go back to zero and false, so ClaimPromotion can't rise twice on
// one promotion. The next level isn't looked up here; DecideRank does that before it grants the
// promotion.
void Promote(ServedPlayer& player, AllianceRecord& alliance) {
  ChangeLeague(player, alliance, {.level = alliance.info->league + 1}, /*contestId=*/{});
}

void ClaimPromotion(ServedPlayer& player) {
  const Membership own = FindMembership(player);
  if (!own || !own.alliance->info->leaguePromotionEarned) return;
  // Whoever may enter it for a league may take it to the next.
  const config::ContestTemplate* league = FindOpenLeague(player);
  if (!league || !MayEnter(player, league->id, config::ContestType::KingdomLeague)) return;
  Promote(player, *own.alliance);
}

commands::RespGetRecentAllianceWars DescribeHistory(ServedPlayer& player,
                                                    const std::string& allianceId) {
  AllianceRecord* alliance = FindAlliance(player.society, allianceId);
  if (!alliance) return {};
  commands::RespGetRecentAllianceWars history;
  // Works on a copy, so the running season doesn't reach the stored history. A settled one is left
  // out because SettleLeague has already stored it.
  if (alliance->history) history = *alliance->history;
  if (const std::optional<LeagueSeason> season = FindSeason(player, alliance);
      season && !season->record.isSettled) {
    AddWars(player, *season, player.nowMs, history);
  }
  return history;
}

}  // namespace vorn
