/*
 * Runs contests of up to eight, in which a player's battles add honour points until a fixed number
 * of fights is used up. Rooms are shared through the society's list. A start joins a young room or
 * opens one, each scored battle is stored with its time, and the advance step tells of new stages,
 * grants the prize and gives up the seat. Places that no player has taken are filled with the
 * gateway's own players, who are not stored but drawn anew from the room's id at each look.
 * Standings are worked out from the fights up to a given time, until the first look after the
 * fighting stage fixes the result.
 */
#include "gateway/game/contests/tournaments.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <utility>

#include "config/game_data.h"
#include "config/operations/pvp_battle_config.h"
#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "gateway/game/contests/contest_stages.h"
#include "gateway/game/served_player.h"
#include "gateway/game/society/alliances.h"
#include "gateway/game/society/news.h"
#include "model/contests/personal_tournament_stages.h"
#include "records/config/combat.h"

namespace vorn {
namespace {

using Fights = std::vector<gateway::ScoredFight>;
using gateway::TournamentEntrant;
using gateway::TournamentRoom;

constexpr size_t kRoom = 8;

const std::string& ClideOf(const TournamentEntrant& entrant) {
  return entrant.player->profile->clide;
}

// ---- His room ----

struct Seat {
  TournamentRoom* room = nullptr;
  TournamentEntrant* own = nullptr;
};

// The seat points into the society's list, so it must not be kept while rooms are added or
// removed. Entrants who are out are passed over, which lets a player sit in a later room while an
// earlier one still lists him.
Seat FindSeat(const ServedPlayer& player) {
  for (TournamentRoom& room : player.society.tournamentRooms) {
    auto* own = Find(room.entrants, [&](const TournamentEntrant& each) {
      return !each.isOut && ClideOf(each) == player.Clide();
    });
    if (own) return {&room, own};
  }
  return {};
}

// An old account has its tournament to itself.
void TakeOverTournament(ServedPlayer& player) {
  if (!player.account.tournament) return;
  // The account's tournament is emptied as it is copied, so a second call finds nothing to take
  // over.
  const gateway::Tournament old = *std::exchange(player.account.tournament, nullptr);
  player.society.tournamentRooms.push_back(
      {.id = old.id,
       .contestTemplateId = old.contestTemplateId,
       .startTime = old.startTime,
       .castleLevel = old.castleLevel,
       .entrants = {{.player = Introduce(player.society, player.Store()), .fights = old.fights}}});
}

// His tournament with what the config says of it.
struct Course {
  // Both are references into the society's list: even a const Course can change the room, and none
  // may be used after the room is erased.
  TournamentRoom& room;
  TournamentEntrant& own;
  const GameData& rules;  // that it began with
  const config::ContestTemplate& contest;
  int32_t fightsForScoring;
  std::vector<TimedStage> stages;

  // The first stage is the one in which fights count, so the list must not be empty.
  const TimedStage& Fighting() const { return stages.front(); }
};

// The last battle may arrive a little after the end. So how it has ended begins a minute later.
std::vector<TimedStage> ListTournamentStages(ServedPlayer& player,
                                             const config::ContestTemplate& contest,
                                             int64_t start) {
  constexpr int64_t kArrivalMs = TimeSpan(std::chrono::minutes(1)).count();
  std::vector<TimedStage> stages = ListStages(player, contest, start);
  if (stages.size() > 1) {
    TimedStage& result = stages[1];
    // At most half of the result stage is given away, so a short one still has time left: a stage
    // of 40 seconds begins 20 seconds later, one of an hour begins a minute later.
    result.start += std::min(kArrivalMs, (result.end - result.start) / 2);
  }
  return stages;
}

// None without a tournament, or with one that the config no longer knows.
std::optional<Course> FindCourse(ServedPlayer& player) {
  const Seat seat = FindSeat(player);
  if (!seat.room) return std::nullopt;
  // The room keeps the config version it began with, so a newer one doesn't change the stakes or
  // the number of fights halfway.
  const GameData& rules = player.Service().DataOf(seat.room->gameConfig);
  const auto* contest = rules.GetContestById(seat.room->contestTemplateId);
  const auto* kind =
      contest ? veskel::As<config::PersonalTournamentConfig>(contest->contestConfig.get())
              : nullptr;
  if (!kind) return std::nullopt;
  return Course{*seat.room,
                *seat.own,
                rules,
                *contest,
                kind->fightsForScoring,
                ListTournamentStages(player, *contest, seat.room->startTime)};
}

// One that has just begun, so that nobody who comes late has much less time than the others. It may
// be over by now, if his request has taken long.
TournamentRoom* FindOpenRoom(ServedPlayer& player, const config::ContestTemplate& contest) {
  constexpr int64_t kShareOfTime = 12;
  // With a start of 0 the end of the stage is also its length.
  const int64_t length = FindStageEnd(player, contest.stages.front(), /*start=*/0);
  return Find(player.society.tournamentRooms, [&](const TournamentRoom& room) {
    // Entrants who are out still count towards the eight and still bar their own return, as their
    // fights stay in the ranking. With a fighting stage of 24 hours a room stays open for its
    // first 2.
    return room.contestTemplateId == contest.id && room.gameConfig == player.Data().version &&
           !room.result && room.entrants.size() < kRoom &&
           player.nowMs - room.startTime <= length / kShareOfTime &&
           !Find(room.entrants, [&](const auto& each) { return ClideOf(each) == player.Clide(); });
  });
}

// ---- Who fights, and how ----

struct Rival {
  const model::PlayerTO* player = nullptr;
  Fights fights = {};
  bool isBot = false;
};

// Draws all fights of the whole stage at once, also those still to come; StandingAt later shows
// only the ones up to its time.
Fights FightsOfBot(const Course& course, QVRandom& random) {
  constexpr float kChanceToWin = 0.5f;
  Fights fights(static_cast<size_t>(std::max(course.fightsForScoring, 0)));
  const TimedStage& stage = course.Fighting();
  for (gateway::ScoredFight& fight : fights) {
    fight.time = stage.start + static_cast<int64_t>(random.GetFloat() *
                                                    static_cast<float>(stage.end - stage.start));
  }
  // The times must be in order before points are given, as the stakes depend on the streak so far
  // and StandingAt stops at the first later fight.
  std::ranges::sort(fights, {}, &gateway::ScoredFight::time);
  for (int32_t streak = 0; gateway::ScoredFight & fight : fights) {
    const auto* stakes = FindPvpBattleConfig(course.rules, course.room.castleLevel, streak);
    // The chance is drawn whether or not there are stakes. Win, win, loss, win are fought at
    // streaks 0, 1, 2 and 0, and the loss brings no points but still uses up a fight.
    const bool won = random.Chance(kChanceToWin);
    fight.points = won && stakes ? stakes->attackWinHonor : 0;
    streak = won ? streak + 1 : 0;
  }
  return fights;
}

// Entrants come first, also those who are out, then bots up to eight. If there are too few bots,
// the room stays smaller.
std::vector<Rival> GatherRoom(const ServedPlayer& player, const Course& course) {
  std::vector<Rival> room;
  for (const TournamentEntrant& each : course.room.entrants) {
    room.push_back({each.player.get(), each.fights});
  }
  std::vector<const model::PlayerTO*> bots;
  for (const model::PlayerTO& bot : player.Service().OwnPlayers()) bots.push_back(&bot);
  // The bots closest in honour to the room's come first. The sort is stable, so that equals keep
  // their order and the draw below can be repeated.
  std::ranges::stable_sort(bots, {}, [&](const model::PlayerTO* bot) {
    return std::abs(CountHonour(*bot) - course.room.honour);
  });
  bots.resize(std::min(bots.size(), 2 * kRoom));
  // The same room id gives the same draws in the same order. When a fourth player joins three, the
  // first four of the five bots stay with the same fights and only the last one drawn drops out.
  // Another random call in between would change the scores already shown.
  QVRandom random = RandomOf(course.room.id);
  while (room.size() < kRoom && !bots.empty()) {
    const auto drawn = bots.begin() + random.Range(0, static_cast<int32_t>(bots.size()));
    room.push_back({*drawn, FightsOfBot(course, random), /*isBot=*/true});
    // Taken out so that no bot is drawn twice.
    bots.erase(drawn);
  }
  return room;
}

// ---- How it stands ----

model::PTProgressItemTO StandingAt(const Course& course, const Fights& fights, int64_t time) {
  model::PTProgressItemTO standing{.fightsRemaining = course.fightsForScoring};
  int64_t points = 0;
  for (const gateway::ScoredFight& fight : fights) {
    // Relies on fights in order of time.
    if (fight.time > time) break;
    --standing.fightsRemaining;
    points += fight.points;
    // Set by each fight that counts, even one without points, so it ends as the whole seconds from
    // the start to the last: 90,500 ms gives 90.
    standing.secondsToAchieveScore = Saturate((fight.time - course.Fighting().start) / 1000);
  }
  standing.points = Saturate(points);
  return standing;
}

// All are told the result as the first of them has seen it.
model::ContestTO DescribeStage(const ServedPlayer& player, const Course& course,
                               const TimedStage& stage, int64_t time) {
  model::ContestTO state = NameStage(course.room.id, course.contest, stage);
  if (course.room.result) {
    state.ptProgress = course.room.result;
    return state;
  }
  auto& standings = state.ptProgress.Ensure().ptProgressItems;
  for (const Rival& rival : GatherRoom(player, course)) {
    standings.push_back(StandingAt(course, rival.fights, time));
    standings.back().player = Introduce(player.society, *rival.player);
  }
  // Must come before the result is stored, as GrantPrize reads the rank from the position.
  RankTournament(standings);
  // From here on the ranking is fixed for all, and ScoreInTournament takes no more fights for this
  // room.
  if (stage.stage != course.Fighting().stage) course.room.result = state.ptProgress;
  return state;
}

// ---- What they are told ----

void TellOfStanding(ServedPlayer& player, const Course& course, const std::string& clide,
                    const model::PTProgressItemTO& standing, std::vector<std::string> to) {
  const model::ContestParticipantUpdateTO update{.contestTemplateId = course.contest.id,
                                                 .contestId = course.room.id,
                                                 .participantId = clide,
                                                 .ptProgress = standing};
  Tell(player,
       {.notification =
            commands::NotificationTO{.type = commands::NotificationType::ContestParticipantUpdate,
                                     .contestParticipantUpdate = update},
        .clides = std::move(to)});
}

// Bots have no requests of their own, so their progress is found by comparing two times. Each
// fight lowers fightsRemaining by one, so an equal number means nothing new, while a lost fight is
// still told.
void TellOfBots(ServedPlayer& player, const Course& course) {
  for (const Rival& rival : GatherRoom(player, course)) {
    if (!rival.isBot) continue;
    const auto before = StandingAt(course, rival.fights, player.account.contestsToldTime);
    const auto now = StandingAt(course, rival.fights, player.nowMs);
    if (now.fightsRemaining == before.fightsRemaining) continue;
    TellOfStanding(player, course, rival.player->profile->clide, now, {player.Clide()});
  }
}

// In the place of one of the gateway's own.
void TellOfNewcomer(ServedPlayer& player, const model::ContestTO& state) {
  for (const std::string& clide : ListTournamentRoom(player)) {
    // He gets the same state as the answer to his own request.
    if (clide == player.Clide()) continue;
    Tell(player,
         {.notification =
              commands::NotificationTO{.type = commands::NotificationType::ContestStageChange,
                                       .contestStateChange = state},
          .clides = {clide}});
  }
}

// The player is always among the standings: GatherRoom lists every entrant, and a room with a
// result takes no newcomers.
void GrantPrize(ServedPlayer& player, const Course& course, const TimedStage& post,
                const model::ContestTO& state) {
  const auto& standings = state.ptProgress->ptProgressItems;
  const auto* own = Find(standings, [&](const model::PTProgressItemTO& each) {
    return each.player->profile->clide == player.Clide();
  });
  if (std::cmp_less(own->points, course.contest.minScoreRequired)) return;
  // The position gives the rank, counted from 1: the first entry has offset 0 and so rank 1.
  GrantPrizes(player, *post.stage, own - standings.data() + 1,
              config::RewardSourceType::PersonalTournamentReward);
}

}  // namespace

commands::RespStartPersonalTournament StartTournament(ServedPlayer& player,
                                                      const std::string& contestTemplateId) {
  using commands::StartStatus;
  if (auto running = DescribeTournament(player)) return {StartStatus::AlreadyStarted, *running};
  if (!MayEnter(player, contestTemplateId, config::ContestType::PersonalTournament)) {
    return {StartStatus::NotAllowed};
  }
  ForgetStages(player, contestTemplateId);
  if (const Seat unknown = FindSeat(player); unknown.room) {  // the config has lost that contest
    // FindSeat returns the first room he is still in, so the old seat would hide the new one. The
    // id is copied because the room that holds it may be erased.
    LeaveTournament(player, std::string(unknown.room->id));
  }
  // Each batch reads and writes them all. Who hasn't come back by then won't ask how it ended.
  constexpr int64_t kKeptMs = TimeSpan(std::chrono::days(60)).count();
  std::erase_if(player.society.tournamentRooms, [&](const TournamentRoom& each) {
    return each.startTime + kKeptMs < player.nowMs;
  });
  // Looked up only after the old rooms are erased, since the pointer leads into that list.
  TournamentRoom* room = FindOpenRoom(player, *player.Data().GetContestById(contestTemplateId));
  if (!room) {
    // Castle level and honour are those of the first entrant and stay so for the room. Stakes and
    // choice of bots hang on them, so they must not follow his later wins.
    room = &player.society.tournamentRooms.emplace_back(
        TournamentRoom{.id = player.MakeId("tournament"),
                       .contestTemplateId = contestTemplateId,
                       .startTime = player.nowMs,
                       .castleLevel = player.User().CastleLevel(),
                       .honour = player.User().resources.Get(config::ResourceType::Honour),
                       .gameConfig = player.Data().version});
  }
  room->entrants.push_back({.player = Introduce(player.society, player.Store())});
  // Needs the entrant added above, as the tournament is found by his seat.
  const model::ContestTO state = *DescribeTournament(player);
  TellOfNewcomer(player, state);
  return {StartStatus::Ok, state};
}

void ScoreInTournament(ServedPlayer& player, int32_t honourWon) {
  const auto course = FindCourse(player);
  if (!course || player.nowMs >= course->Fighting().end) return;
  Fights& fights = course->own.fights;
  if (std::ssize(fights) >= course->fightsForScoring) return;
  if (course->room.result) return TellOfLateBattle(player);
  // Honour lost counts as 0 but the fight is used up: -12 is stored as 0 points. It has to be
  // stored before the standing below is worked out.
  fights.push_back({.time = player.nowMs, .points = std::max(honourWon, 0)});
  TellOfStanding(player, *course, player.Clide(), StandingAt(*course, fights, player.nowMs),
                 ListTournamentRoom(player));
}

void AdvanceTournament(ServedPlayer& player) {
  TakeOverTournament(player);
  const auto course = FindCourse(player);
  if (!course) return;
  // A stage is told if it starts after this time and no later than now, so contestsToldTime has to
  // move on between calls or the stage is told again. The room's start as lower bound leaves out a
  // stage that begins with the room.
  const int64_t toldTime = std::max(player.account.contestsToldTime, course->room.startTime);
  for (const TimedStage& stage : course->stages) {
    if (stage.start <= toldTime || stage.start > player.nowMs) continue;
    // Described as of the stage's own start, not of now, however late the player comes back.
    const model::ContestTO state = DescribeStage(player, *course, stage, stage.start);
    TellOfStage(player, state);
    if (stage.stage->type == config::ContestStageType::ContestStagePost) {
      GrantPrize(player, *course, stage, state);
    }
  }
  const TimedStage& current = FindCurrent(course->stages, player.nowMs);
  if (current.stage == course->Fighting().stage) TellOfBots(player, *course);
  if (current.stage->type == config::ContestStageType::ContestStageFinished) {
    // Comes last, since course refers to a room that may be gone afterwards.
    LeaveTournament(player, std::string(course->room.id));
  }
}

std::optional<model::ContestTO> DescribeTournament(ServedPlayer& player) {
  const auto course = FindCourse(player);
  if (!course) return std::nullopt;
  course->own.player = Introduce(player.society, player.Store());  // he may have a new name
  return DescribeStage(player, *course, FindCurrent(course->stages, player.nowMs), player.nowMs);
}

void LeaveTournament(ServedPlayer& player, const std::string& id) {
  const Seat seat = FindSeat(player);
  if (!seat.room || seat.room->id != id) return;
  // Only marked, so that his fights stay in the ranking for the others. The room goes once all its
  // players are out; an id other than that of his current room changes nothing.
  seat.own->isOut = true;
  if (!std::ranges::all_of(seat.room->entrants, &TournamentEntrant::isOut)) return;
  std::erase_if(player.society.tournamentRooms, [&](const auto& room) { return room.id == id; });
}

std::vector<std::string> ListTournamentRoom(const ServedPlayer& player) {
  std::vector<std::string> clides;
  const Seat seat = FindSeat(player);
  if (!seat.room) return clides;
  for (const TournamentEntrant& each : seat.room->entrants) {
    if (!each.isOut) clides.push_back(ClideOf(each));
  }
  return clides;
}

}  // namespace vorn
