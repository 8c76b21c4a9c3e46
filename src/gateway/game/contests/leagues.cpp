#include "gateway/game/contests/leagues.h"

#include <algorithm>
#include <array>
#include <utility>

#include "config/game_data.h"
#include "config/operations/live_records.h"
#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "gateway/game/served_player.h"
#include "gateway/game/society/alliances.h"
#include "gateway/game/society/news.h"
#include "model/alliance/alliance_roles.h"
#include "model/contests/contest_stage.h"
#include "model/contests/kingdom_league_stages.h"
#include "model/contests/leagues.h"
#include "model/contests/reward_buckets.h"
#include "model/requirements/requirements.h"
#include "records/config/meta.h"

namespace vorn {
namespace {

using commands::NotificationType;
using config::ContestStageType;
using config::ContestType;
using gateway::AllianceRecord;

constexpr size_t kAlliances = 4;
constexpr size_t kRounds = 3;
// The first of each round is that of the own alliance, which is number 0.
constexpr size_t kMatches[kRounds][2][2] = {{{0, 1}, {2, 3}}, {{0, 2}, {3, 1}}, {{0, 3}, {1, 2}}};

// The league of an alliance with what the config says of it.
struct Season {
  AllianceRecord& own;
  gateway::League& record;
  const config::ContestTemplate& contest;
  std::vector<TimedStage> stages;
  std::array<const AllianceRecord*, kAlliances> alliances;
  std::array<std::array<War, 2>, kRounds> wars;

  const TimedStage* Find(ContestStageType type) const {
    return vorn::Find(stages, [type](const auto& each) { return each.stage->type == type; });
  }
};

// ---- Who meets whom ----

// Of the other side, as long as there are enough.
std::vector<const AllianceRecord*> DrawRivals(const ServedPlayer& player, const AllianceRecord& own,
                                              const std::string& id) {
  std::vector<const AllianceRecord*> rivals;
  for (const AllianceRecord& each : player.Service().Own().alliances) {
    if (each.info->id != own.info->id) rivals.push_back(&each);
  }
  QVRandom random = RandomOf(id);
  for (size_t i = rivals.size(); i > 1; --i) {
    std::swap(rivals[i - 1], rivals[static_cast<size_t>(random.Range(0, static_cast<int32_t>(i)))]);
  }
  std::stable_partition(rivals.begin(), rivals.end(), [&](const AllianceRecord* each) {
    return each->info->faction != own.info->faction;
  });
  return rivals;
}

War MakeWar(ServedPlayer& player, const Season& season, const config::ContestTemplate& contest,
            size_t round, size_t match, int64_t start) {
  War war{.id = season.record.id + "-" + std::to_string(round + 1) + (match == 0 ? "" : "b"),
          .contest = &contest,
          .stages = ListStages(player, contest, start)};
  // Whoever is met last takes no part in his wars.
  for (size_t i = 0; i < 2; ++i) {
    const size_t number = kMatches[round][match][i];
    war.sides[i] = {.alliance = season.alliances[number],
                    .attacks = number == 0 ? &season.record.attacks : nullptr,
                    .isIdle = number == kAlliances - 1};
  }
  return war;
}

// None without a league, or with one that the configs no longer know.
std::optional<Season> FindSeason(ServedPlayer& player, AllianceRecord* own) {
  gateway::League* record = own ? own->league.get() : nullptr;
  const auto* contest = record ? player.Data().GetContestById(record->contestTemplateId) : nullptr;
  const auto* rules =
      contest ? veskel::As<config::KingdomLeagueConfig>(contest->contestConfig.get()) : nullptr;
  const auto* war = rules ? rules->allianceWarConfig() : nullptr;
  if (!war || !FindStageOfType(*war, ContestStageType::ContestStageInProgress)) return std::nullopt;
  const auto rivals = DrawRivals(player, *own, record->id);
  if (rivals.size() < kAlliances - 1) return std::nullopt;

  Season season{*own, *record, *contest, ListStages(player, *contest, record->startTime)};
  season.alliances = {own, rivals[0], rivals[1], rivals[2]};
  const TimedStage* fighting = season.Find(ContestStageType::ContestStageInProgress);
  if (!fighting) return std::nullopt;
  for (int64_t start = fighting->start; auto& round : season.wars) {
    const auto number = static_cast<size_t>(&round - season.wars.data());
    for (size_t match = 0; match < 2; ++match) {
      round[match] = MakeWar(player, season, *war, number, match, start);
    }
    start = round[0].stages.back().start;  // of the one without an end
  }
  return season;
}

std::optional<Season> FindSeason(ServedPlayer& player) {
  return FindSeason(player, FindMembership(player.society, player.Clide()).alliance);
}

// From 0. Before the first round too.
size_t RoundAt(const Season& season, int64_t time) {
  size_t round = 0;
  while (round + 1 < kRounds && season.wars[round + 1][0].stages.front().start <= time) ++round;
  return round;
}

// ---- How it stands ----

model::FixtureTO DescribeMatch(const ServedPlayer& player, const War& war, int64_t time) {
  const auto sides = DescribeSides(player, war, time);
  return {.participantId1 = sides[0].alliance->id,
          .participantId2 = sides[1].alliance->id,
          .finished = time >= war.Fighting().end,
          .score1 = sides[0].points,
          .score2 = sides[1].points,
          .contestId = war.id};
}

// Whoever has scored as much as the other has lost if he was later.
bool HasWon(const model::WarProgressItemTO& side, const model::WarProgressItemTO& rival) {
  if (side.points != rival.points) return side.points > rival.points;
  return side.points > 0 && side.lastScoreChangeTS < rival.lastScoreChangeTS;
}

std::vector<model::KLProgressItemTO> DescribeTable(const ServedPlayer& player, const Season& season,
                                                   int64_t time) {
  std::vector<model::KLProgressItemTO> table;
  for (const AllianceRecord* alliance : season.alliances) {
    table.push_back({.alliance = Describe(*alliance)});
  }
  const size_t current = RoundAt(season, time);
  for (size_t round = 0; round <= current; ++round) {
    for (size_t match = 0; match < 2; ++match) {
      const War& war = season.wars[round][match];
      const auto sides = DescribeSides(player, war, time);
      const bool isOver = time >= war.Fighting().end;
      for (size_t i = 0; i < 2; ++i) {
        model::KLProgressItemTO& entry = table[kMatches[round][match][i]];
        entry.totalRaidPoints += sides[i].points;
        entry.currentRaidPoints = sides[i].points;
        entry.matchesPlayed += isOver;
        entry.wins += isOver && HasWon(sides[i], sides[1 - i]);
        entry.points = entry.wins;
        if (sides[i].points > 0) {
          entry.secondsToAchieveScore =
              Saturate((sides[i].lastScoreChangeTS - season.record.startTime) / 1000);
        }
      }
    }
  }
  RankLeague(table);
  return table;
}

model::ContestTO DescribeStage(const ServedPlayer& player, const Season& season,
                               const TimedStage& stage, int64_t time) {
  model::ContestTO state{.id = season.record.id,
                         .contestTemplateId = season.contest.id,
                         .contestStage = stage.stage->id,
                         .stageStartTime = stage.start};
  if (stage.stage->type == ContestStageType::ContestStageWaiting) return state;
  model::KLProgressTO& progress = state.klProgress.Ensure();
  progress.klProgressItems = DescribeTable(player, season, time);
  model::FixturesTO& fixtures = progress.fixtures.Ensure();
  fixtures.currentRound = static_cast<int32_t>(RoundAt(season, time)) + 1;
  for (const auto& round : season.wars) {
    fixtures.fixtureList.push_back(
        {static_cast<int32_t>(fixtures.fixtureList.size()) + 1,
         {DescribeMatch(player, round[0], time), DescribeMatch(player, round[1], time)}});
  }
  return state;
}

// ---- Its end ----

struct LeagueRank {
  int32_t level;
  int32_t stars = 0;
  bool hasEarnedNext = false;
};

// The first place fills all stars of the level, the second brings one. The last costs one or, where
// there is none, the level. Full stars lead to the next: at first at once, later by the leader's
// will.
LeagueRank DecideRank(const ServedPlayer& player, const model::AllianceTO& info, size_t place) {
  const auto find = [&](int32_t level) { return FindLeagueLevel(player.Data(), level); };
  const int32_t allStars = find(info.league) ? find(info.league)->maxProgress : 0;
  int32_t stars = info.leagueProgress;
  if (place == 1) stars = allStars;
  if (place == 2) ++stars;
  if (place == kAlliances) --stars;
  if (stars < 0 && find(info.league - 1)) return {.level = info.league - 1};
  const bool mayRise = stars >= allStars && find(info.league + 1);
  if (mayRise && info.league <= 1) return {.level = info.league + 1};
  return {info.league, std::clamp(stars, 0, allStars), mayRise};
}

// Everybody there hears of it.
void ChangeLeague(ServedPlayer& player, AllianceRecord& alliance, const LeagueRank& rank,
                  const std::string& contestId) {
  model::AllianceTO& info = *alliance.info;
  const commands::AllianceLeagueChangeTO change{
      .newLeague = rank.level,
      .previousLeague = std::exchange(info.league, rank.level),
      .newLeagueProgress = rank.stars,
      .previousLeagueProgress = std::exchange(info.leagueProgress, rank.stars),
      .contestId = contestId,
      .newLeaguePromotionEarned = rank.hasEarnedNext,
      .previousLeaguePromotionEarned =
          std::exchange(info.leaguePromotionEarned, rank.hasEarnedNext)};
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

// ---- The history ----

// It has two leagues, and the one that runs.
void DropOldest(commands::RespGetRecentAllianceWars& history) {
  auto& leagues = history.pastKingdomLeagueContests;
  if (leagues.size() < 2) return;
  std::erase_if(history.pastAllianceWarContests, [&](const model::ContestTO& war) {
    return war.warProgress->associatedContestId == leagues.front().id;
  });
  leagues.erase(leagues.begin());
}

// Those that have been fought by then.
void AddWars(const ServedPlayer& player, const Season& season, int64_t time,
             commands::RespGetRecentAllianceWars& history) {
  history.pastKingdomLeagueContests.push_back(
      {.id = season.record.id, .contestTemplateId = season.contest.id});
  for (const auto& round : season.wars) {
    const War& war = round[0];
    if (time < war.Fighting().end) break;
    model::ContestTO past = DescribeWarStage(player, war, war.stages.back(), time);
    past.warProgress->associatedContestId = season.record.id;
    past.expectedEndTime = war.Fighting().end;
    history.pastAllianceWarContests.push_back(std::move(past));
  }
}

// ---- The prizes ----

void Settle(ServedPlayer& player, Season& season, const TimedStage& post) {
  const auto table = DescribeTable(player, season, post.start);
  const auto* own =
      Find(table, [&](const auto& entry) { return entry.alliance->id == season.own.info->id; });
  const auto place = own - table.data() + 1;
  const auto clides = ListRealMembers(player, season.own, season.wars.back()[0].Fighting().start);
  for (const auto& prize : post.stage->stageSuccessfulRewards) {
    if (!prize || !IsEarnedAtRank(*prize, place)) continue;
    for (const std::string& clide : clides) {
      auto& sent = player.society.sentRewards.emplace_back(gateway::SentReward{clide, prize});
      sent.reward->sourceType = config::RewardSourceType::KingdomLeagueReward;
      sent.reward->sourceId = season.contest.id;
    }
  }

  ChangeLeague(player, season.own, DecideRank(player, *season.own.info, place), season.record.id);

  season.own.info->warsWon += own->wins;
  commands::RespGetRecentAllianceWars& history = season.own.history.Ensure();
  DropOldest(history);
  AddWars(player, season, post.start, history);
}

// ---- What he is told ----

// By the first member who sees it: when the others come, the next league may run already.
void TellMatesOfEnd(ServedPlayer& player, const Season& season, const TimedStage& stage) {
  TellMatesOfStage(player, season.own, DescribeStage(player, season, stage, stage.start));
}

void TellOfStages(ServedPlayer& player, const Season& season, int64_t toldTime, bool knowsResult) {
  std::vector<std::pair<int64_t, model::ContestTO>> begun;
  const auto add = [&](const TimedStage& stage, const auto& describe) {
    if (toldTime < stage.start && stage.start <= player.nowMs) {
      begun.emplace_back(stage.start, describe(stage));
    }
  };
  for (const TimedStage& stage : season.stages) {
    if (knowsResult && stage.stage->type != ContestStageType::ContestStageFinished) continue;
    add(stage, [&](auto& each) { return DescribeStage(player, season, each, each.start); });
  }
  if (const size_t current = RoundAt(season, player.nowMs); current > 0 && !knowsResult) {
    const TimedStage& rounds = *season.Find(ContestStageType::ContestStageInProgress);
    add(season.wars[current][0].stages.front(),
        [&](auto& first) { return DescribeStage(player, season, rounds, first.start); });
  }
  for (size_t round = 0; round < kRounds; ++round) {
    const War& war = season.wars[round][0];
    for (const TimedStage& stage : war.stages) {
      // The next war follows at once.
      if (&stage == &war.stages.back() && round + 1 < kRounds) continue;
      add(stage, [&](auto& each) { return DescribeWarStage(player, war, each, each.start); });
    }
  }
  std::ranges::stable_sort(begun, {}, &std::pair<int64_t, model::ContestTO>::first);
  for (const auto& [time, state] : begun) TellOfStage(player, state);
}

void TellOfFighter(ServedPlayer& player, const model::WarProgressItemTO& side,
                   const model::WarPlayerProgressTO& fighter) {
  Tell(player,
       {.notification = commands::NotificationTO{.type = NotificationType::WarProgressUpdate,
                                                 .warProgressUpdate =
                                                     model::WarPlayerProgressUpdateTO{
                                                         .playerProgress = fighter,
                                                         .pointsTotal = side.points,
                                                         .participantId = side.alliance->id,
                                                         .faction = side.alliance->faction}},
        .clides = {player.Clide()}});
}

void TellOfFighters(ServedPlayer& player, const War& war, int64_t toldTime) {
  const auto before = DescribeSides(player, war, toldTime);
  for (const model::WarProgressItemTO& side : DescribeSides(player, war, player.nowMs)) {
    for (const model::WarPlayerProgressTO& fighter : side.playerProgress) {
      const auto* old = FindPosition(before, fighter.clide).progress;
      if (old && old->wins + old->losses == fighter.wins + fighter.losses) continue;
      TellOfFighter(player, side, fighter);
    }
  }
}

void TellOfTable(ServedPlayer& player, const Season& season, int64_t toldTime) {
  const auto before = DescribeTable(player, season, toldTime);
  for (const model::KLProgressItemTO& entry : DescribeTable(player, season, player.nowMs)) {
    const auto* old =
        Find(before, [&](const auto& each) { return each.alliance->id == entry.alliance->id; });
    if (old->totalRaidPoints == entry.totalRaidPoints && old->wins == entry.wins) continue;
    TellOfParticipant(player, {.contestTemplateId = season.contest.id,
                               .contestId = season.record.id,
                               .participantId = entry.alliance->id,
                               .klProgress = entry});
  }
}

// ---- Its beginning ----

void Begin(ServedPlayer& player, AllianceRecord& alliance, const std::string& contestTemplateId) {
  alliance.league = gateway::League{.id = player.MakeId("league"),
                                    .contestTemplateId = contestTemplateId,
                                    .startTime = player.nowMs};
}

const config::ContestTemplate* FindOpenLeague(ServedPlayer& player) {
  return Find(player.Data().contests, [&](const config::ContestTemplate& contest) {
    return contest.type == ContestType::KingdomLeague &&
           Requirements::Eval(contest.displayRequirements(), {player.User()});
  });
}

void BeginWhereBotsLead(ServedPlayer& player, AllianceRecord& alliance) {
  const auto* commander = Find(alliance.members, [&](const auto& member) {
    return GetRole(player.Data(), member.role) == GetCreatorRole(player.Data());
  });
  if (!commander || !player.Service().FindOwnPlayer(commander->clide)) return;
  const config::ContestTemplate* contest = FindOpenLeague(player);
  if (!contest) return;
  Begin(player, alliance, contest->id);
  if (const auto season = FindSeason(player)) {
    TellOfStage(player, DescribeStage(player, *season, season->stages.front(), player.nowMs));
  }
}

}  // namespace

commands::RespStartKingdomLeague StartLeague(ServedPlayer& player,
                                             const std::string& contestTemplateId) {
  using commands::StartStatus;
  if (const auto running = DescribeLeague(player); !running.empty()) {
    return {StartStatus::AlreadyStarted, running.front()};
  }
  const Membership own = FindMembership(player.society, player.Clide());
  if (!own || !MayEnter(player, contestTemplateId, ContestType::KingdomLeague)) {
    return {StartStatus::NotAllowed};
  }
  Begin(player, *own.alliance, contestTemplateId);
  const auto begun = DescribeLeague(player);
  if (begun.empty()) return {StartStatus::NotAllowed};
  return {StartStatus::Ok, begun.front()};
}

void AdvanceLeague(ServedPlayer& player) {
  const Membership own = FindMembership(player.society, player.Clide());
  if (!own || player.Service().FindOwnPlayer(player.Clide())) return;
  std::optional<Season> season = FindSeason(player);
  if (!season) return BeginWhereBotsLead(player, *own.alliance);

  const bool knowsResult = season->record.isSettled;
  const TimedStage* post = season->Find(ContestStageType::ContestStagePost);
  if (post && player.nowMs >= post->start && !knowsResult) {
    season->record.isSettled = true;
    Settle(player, *season, *post);
    TellMatesOfEnd(player, *season, *post);
  }
  const int64_t toldTime = std::max(player.account.contestsToldTime, own.member->joinDate);
  TellOfStages(player, *season, toldTime, knowsResult);
  const War& war = season->wars[RoundAt(*season, player.nowMs)][0];
  if (toldTime < war.Fighting().end && player.nowMs >= war.Fighting().start) {
    TellOfFighters(player, war, toldTime);
    TellOfTable(player, *season, toldTime);
  }
  const TimedStage& current = FindCurrent(season->stages, player.nowMs);
  if (current.stage->type == ContestStageType::ContestStageFinished) {
    TellMatesOfEnd(player, *season, current);
    own.alliance->league = nullptr;
  }
}

std::vector<model::ContestTO> DescribeLeague(ServedPlayer& player) {
  const std::optional<Season> season = FindSeason(player);
  if (!season) return {};
  std::vector<model::ContestTO> states = {
      DescribeStage(player, *season, FindCurrent(season->stages, player.nowMs), player.nowMs)};
  const War& war = season->wars[RoundAt(*season, player.nowMs)][0];
  if (player.nowMs >= war.stages.front().start) {
    states.push_back(
        DescribeWarStage(player, war, FindCurrent(war.stages, player.nowMs), player.nowMs));
  }
  return states;
}

void ClaimPromotion(ServedPlayer& player) {
  const Membership own = FindMembership(player.society, player.Clide());
  if (!own || !own.alliance->info->leaguePromotionEarned) return;
  // Whoever may enter it for a league may take it to the next.
  const config::ContestTemplate* league = FindOpenLeague(player);
  if (!league || !MayEnter(player, league->id, ContestType::KingdomLeague)) return;
  ChangeLeague(player, *own.alliance, {.level = own.alliance->info->league + 1}, /*contestId=*/{});
}

std::optional<War> FindWar(ServedPlayer& player) {
  const std::optional<Season> season = FindSeason(player);
  if (!season) return std::nullopt;
  const War& war = season->wars[RoundAt(*season, player.nowMs)][0];
  return player.nowMs >= war.stages.front().start ? std::optional(war) : std::nullopt;
}

bool IsWarFought(ServedPlayer& player, int64_t since) {
  const std::optional<War> war = FindWar(player);
  return war && war->Fighting().start <= since && player.nowMs < war->Fighting().end;
}

void BeginWarAttack(ServedPlayer& player, const std::string& nodeId, const std::string& battleId) {
  FindMembership(player.society, player.Clide())
      .alliance->league->attacks.push_back(
          {.time = player.nowMs, .clide = player.Clide(), .nodeId = nodeId, .battleId = battleId});
}

void FinishWarAttack(ServedPlayer& player, const std::string& battleId, bool won) {
  const std::optional<Season> season = FindSeason(player);
  if (!season) return;
  auto* attack = Find(season->record.attacks,
                      [&](const gateway::WarAttack& each) { return each.battleId == battleId; });
  if (attack && IsWarFought(player, attack->time)) {
    attack->savedTime = player.nowMs;
    attack->won = won;
  }
  TellOfOwnPart(player);  // the others hear of it when they are here
}

void TellOfOwnPart(ServedPlayer& player) {
  const std::optional<War> war = FindWar(player);
  if (!war) return;
  const auto sides = DescribeSides(player, *war, player.nowMs);
  const auto* own = FindPosition(sides, player.Clide()).progress;
  if (own) TellOfFighter(player, sides.front(), *own);
}

commands::RespGetRecentAllianceWars DescribeHistory(ServedPlayer& player,
                                                    const std::string& allianceId) {
  AllianceRecord* alliance = FindAlliance(player.society, allianceId);
  if (!alliance) return {};
  commands::RespGetRecentAllianceWars history;
  if (alliance->history) history = *alliance->history;
  if (const std::optional<Season> season = FindSeason(player, alliance);
      season && !season->record.isSettled) {
    AddWars(player, *season, player.nowMs, history);
  }
  return history;
}

}  // namespace vorn
