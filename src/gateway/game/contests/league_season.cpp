/*
 * Rebuilds a league from what the alliance's record keeps of it. FindSeason picks three rivals,
 * lays the rounds out one after the other and makes both wars of each. The describing functions
 * then work out the state for whatever time they are given, so a caller can compare two moments of
 * one season. A season points into the record, and has to be found anew once the record's past
 * wars or bases have changed.
 */
#include "gateway/game/contests/league_season.h"

#include <algorithm>
#include <string>
#include <utility>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "gateway/game/served_player.h"
#include "gateway/game/society/alliances.h"
#include "model/contests/kingdom_league_stages.h"
#include "records/config/meta.h"

namespace vorn {
namespace {

using config::ContestStageType;
using gateway::AllianceRecord;

// Over the three rounds each of the four meets each other once: 0-1, 0-2 and 0-3 are the own wars,
// 2-3, 3-1 and 1-2 the others.
constexpr size_t kAlliances = LeagueSeason::kAlliances, kRounds = LeagueSeason::kRounds;
// The first of each round is that of the own alliance, which is number 0.
constexpr size_t kMatches[kRounds][2][2] = {{{0, 1}, {2, 3}}, {{0, 2}, {3, 1}}, {{0, 3}, {1, 2}}};

// Of the other side, as long as there are enough. They come by their strength, as the gateway's own
// alliances are listed, and with each level of the league the weakest of them stays out.
std::vector<const AllianceRecord*> ListRivals(const ServedPlayer& player, const AllianceRecord& own,
                                              const GameData& rules,
                                              const config::ContestTemplate& league) {
  std::vector<const AllianceRecord*> rivals;
  for (const AllianceRecord& each : player.Service().Own().alliances) {
    if (each.info->id != own.info->id) rivals.push_back(&each);
  }
  // Stable, so that each side stays in order of strength. Those of the own side come behind and
  // fill up when the other side has fewer than three.
  const auto ownSide = std::stable_partition(
      rivals.begin(), rivals.end(),
      [&](const AllianceRecord* each) { return each->info->faction != own.info->faction; });
  const auto* level =
      Find(rules.leagueLevels, [&](const auto& each) { return each.contest_id == league.id; });
  // How many of the other side are left over when three are taken. With six of them there are 3 to
  // spare: level 3 drops the 2 weakest, and level 9 is held to 3.
  const auto spare = ownSide - rivals.begin() - std::ptrdiff_t{kAlliances - 1};
  if (level && spare > 0) {
    rivals.erase(rivals.begin(), rivals.begin() + std::clamp(level->level - 1l, 0l, spare));
  }
  return rivals;
}

War MakeWar(ServedPlayer& player, const LeagueSeason& season,
            const config::ContestTemplate& contest, size_t round, size_t match, int64_t start) {
  // The own war of the second round ends in -2, the other in -2b. The bases are matched by this
  // id, so it must come out the same whenever the season is built.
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
  const gateway::WarBases* bases = season.record.bases.get();
  if (bases && bases->warId == war.id) war.bases = bases;
  const auto& pastWars = season.record.pastWars;
  // Points into the record. Whoever appends to pastWars must find the season again before he uses
  // its wars.
  if (match == 0 && round < pastWars.size()) war.result = &pastWars[round];
  return war;
}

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
  // 30 to 30 with the last points at 5000 and at 9000 is a win for the first. At 0 to 0, or with
  // the same time too, neither has won.
  if (side.points != rival.points) return side.points > rival.points;
  return side.points > 0 && side.lastScoreChangeTS < rival.lastScoreChangeTS;
}

}  // namespace

const TimedStage* LeagueSeason::Find(ContestStageType type) const {
  return FindStage(stages, type);
}

std::optional<LeagueSeason> FindSeason(ServedPlayer& player, AllianceRecord* own) {
  gateway::League* record = own ? own->league.get() : nullptr;
  if (!record) return std::nullopt;
  // The config the league was begun with, which need not be the player's present one: its stages
  // and wars stay the same while it runs.
  const GameData& rules = player.Service().DataOf(record->gameConfig);
  const auto* contest = rules.GetContestById(record->contestTemplateId);
  const auto* kind =
      contest ? veskel::As<config::KingdomLeagueConfig>(contest->contestConfig.get()) : nullptr;
  const auto* war = kind ? kind->allianceWarConfig() : nullptr;
  // Each war is asked for its Fighting() later, so a war config without such a stage gives no
  // season at all.
  if (!war || !FindStage(ListStages(player, *war, record->startTime),
                         ContestStageType::ContestStageInProgress)) {
    return std::nullopt;
  }
  const auto rivals = ListRivals(player, *own, rules, *contest);
  if (rivals.size() < kAlliances - 1) return std::nullopt;

  LeagueSeason season{*own, *record, *contest, ListStages(player, *contest, record->startTime)};
  season.alliances = {own, rivals[0], rivals[1], rivals[2]};
  const TimedStage* fighting = season.Find(ContestStageType::ContestStageInProgress);
  if (!fighting) return std::nullopt;
  // Both wars of a round start together. The next round starts where the last stage of the own war
  // begins.
  for (int64_t start = fighting->start; auto& round : season.wars) {
    const auto number = static_cast<size_t>(&round - season.wars.data());
    for (size_t match = 0; match < 2; ++match) {
      round[match] = MakeWar(player, season, *war, number, match, start);
    }
    start = round[0].stages.back().start;  // of the one without an end
  }
  return season;
}

std::optional<LeagueSeason> FindSeason(ServedPlayer& player) {
  return FindSeason(player, FindMembership(player).alliance);
}

size_t RoundAt(const LeagueSeason& season, int64_t time) {
  // Goes up as long as the next round has begun. The bound keeps it at 2 after the last war, so
  // the result is a valid index at any time.
  size_t round = 0;
  while (round + 1 < kRounds && season.wars[round + 1][0].stages.front().start <= time) ++round;
  return round;
}

std::vector<model::KLProgressItemTO> DescribeTable(const ServedPlayer& player,
                                                   const LeagueSeason& season, int64_t time) {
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
        // A later round with points replaces the time. A last change 90,000 ms after the start of
        // the league gives 90.
        if (sides[i].points > 0) {
          entry.secondsToAchieveScore =
              Saturate((sides[i].lastScoreChangeTS - season.record.startTime) / 1000);
        }
      }
    }
  }
  // Must stay last: until here an entry's place is its alliance's number, by which kMatches finds
  // it.
  RankLeague(table);
  return table;
}

model::ContestTO DescribeLeagueStage(const ServedPlayer& player, const LeagueSeason& season,
                                     const TimedStage& stage, int64_t time) {
  model::ContestTO state = NameStage(season.record.id, season.contest, stage);
  if (stage.stage->type == ContestStageType::ContestStageWaiting) return state;
  model::KLProgressTO& progress = state.klProgress.Ensure();
  progress.klProgressItems = DescribeTable(player, season, time);
  model::FixturesTO& fixtures = progress.fixtures.Ensure();
  fixtures.currentRound = static_cast<int32_t>(RoundAt(season, time)) + 1;
  for (const auto& round : season.wars) {
    // Numbered from 1 like currentRound, and with the rounds that are still to come.
    fixtures.fixtureList.push_back(
        {static_cast<int32_t>(fixtures.fixtureList.size()) + 1,
         {DescribeMatch(player, round[0], time), DescribeMatch(player, round[1], time)}});
  }
  return state;
}

}  // namespace vorn
