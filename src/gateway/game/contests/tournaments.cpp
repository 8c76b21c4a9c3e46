#include "gateway/game/contests/tournaments.h"

#include <algorithm>
#include <vector>

#include "config/game_data.h"
#include "config/operations/pvp_battle_config.h"
#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "gateway/game/contests/contest_stages.h"
#include "gateway/game/served_player.h"
#include "gateway/game/society/alliances.h"
#include "model/contests/personal_tournament_stages.h"
#include "records/config/combat.h"

namespace vorn {
namespace {

using Fights = std::vector<gateway::ScoredFight>;

// A tournament of the account with what the config says of it.
struct Course {
  const gateway::Tournament& record;
  const config::ContestTemplate& contest;
  int32_t fightsForScoring;
  std::vector<TimedStage> stages;

  const TimedStage& Fighting() const { return stages.front(); }
};

struct Entrant {
  const model::PlayerTO* bot = nullptr;  // null: the player himself
  Fights fights = {};
};

// None without a tournament, or with one that the config no longer knows.
std::optional<Course> FindCourse(ServedPlayer& player) {
  const gateway::Tournament* record = player.account.tournament.get();
  const auto* contest = record ? player.Data().GetContestById(record->contestTemplateId) : nullptr;
  const auto* rules =
      contest ? veskel::As<config::PersonalTournamentConfig>(contest->contestConfig.get())
              : nullptr;
  if (!rules) return std::nullopt;
  return Course{*record, *contest, rules->fightsForScoring,
                ListStages(player, *contest, record->startTime)};
}

// ---- Who fights, and how ----

Fights FightsOf(const ServedPlayer& player, const Course& course, QVRandom& random) {
  constexpr float kChanceToWin = 0.7f;
  Fights fights(static_cast<size_t>(std::max(course.fightsForScoring, 0)));
  const TimedStage& stage = course.Fighting();
  for (gateway::ScoredFight& fight : fights) {
    fight.time = stage.start + static_cast<int64_t>(random.GetFloat() *
                                                    static_cast<float>(stage.end - stage.start));
  }
  std::ranges::sort(fights, {}, &gateway::ScoredFight::time);
  for (int32_t streak = 0; gateway::ScoredFight & fight : fights) {
    const auto* stakes = FindPvpBattleConfig(player.Data(), course.record.castleLevel, streak);
    const bool won = random.Chance(kChanceToWin);
    fight.points = won && stakes ? stakes->attackWinHonor : 0;
    streak = won ? streak + 1 : 0;
  }
  return fights;
}

std::vector<Entrant> GatherRoom(const ServedPlayer& player, const Course& course) {
  constexpr size_t kRoom = 8;
  std::vector<const model::PlayerTO*> bots;
  for (const model::PlayerTO& bot : player.Service().OwnPlayers()) bots.push_back(&bot);
  std::vector<Entrant> room{{.fights = course.record.fights}};
  QVRandom random = RandomOf(course.record.id);
  while (room.size() < kRoom && !bots.empty()) {
    const auto drawn = bots.begin() + random.Range(0, static_cast<int32_t>(bots.size()));
    room.push_back({*drawn, FightsOf(player, course, random)});
    bots.erase(drawn);
  }
  return room;
}

// ---- How it stands ----

model::PTProgressItemTO StandingAt(const Course& course, const Fights& fights, int64_t time) {
  model::PTProgressItemTO standing{.fightsRemaining = course.fightsForScoring};
  for (const gateway::ScoredFight& fight : fights) {
    if (fight.time > time) break;
    --standing.fightsRemaining;
    standing.points += fight.points;
    standing.secondsToAchieveScore = Saturate((fight.time - course.Fighting().start) / 1000);
  }
  return standing;
}

model::ContestTO DescribeStage(ServedPlayer& player, const Course& course, const TimedStage& stage,
                               int64_t time) {
  model::ContestTO state{.id = course.record.id,
                         .contestTemplateId = course.contest.id,
                         .contestStage = stage.stage->id,
                         .stageStartTime = stage.start};
  auto& standings = state.ptProgress.Ensure().ptProgressItems;
  for (const Entrant& entrant : GatherRoom(player, course)) {
    standings.push_back(StandingAt(course, entrant.fights, time));
    standings.back().player =
        Introduce(player.society, entrant.bot ? *entrant.bot : player.Store());
  }
  RankTournament(standings);
  return state;
}

// ---- What he is told ----

void TellOfStanding(ServedPlayer& player, const Course& course, const std::string& clide,
                    const model::PTProgressItemTO& standing) {
  TellOfParticipant(player, {.contestTemplateId = course.contest.id,
                             .contestId = course.record.id,
                             .participantId = clide,
                             .ptProgress = standing});
}

void TellOfOthers(ServedPlayer& player, const Course& course) {
  for (const Entrant& entrant : GatherRoom(player, course)) {
    if (!entrant.bot) continue;
    const auto before = StandingAt(course, entrant.fights, player.account.contestsToldTime);
    const auto now = StandingAt(course, entrant.fights, player.nowMs);
    if (now.fightsRemaining == before.fightsRemaining) continue;
    TellOfStanding(player, course, entrant.bot->profile->clide, now);
  }
}

void GrantPrize(ServedPlayer& player, const TimedStage& post, const model::ContestTO& state) {
  const auto& standings = state.ptProgress->ptProgressItems;
  const auto* own = Find(standings, [&](const model::PTProgressItemTO& each) {
    return each.player->profile->clide == player.Clide();
  });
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
  player.account.tournament = gateway::Tournament{.id = player.MakeId("tournament"),
                                                  .contestTemplateId = contestTemplateId,
                                                  .startTime = player.nowMs,
                                                  .castleLevel = player.User().CastleLevel()};
  return {StartStatus::Ok, *DescribeTournament(player)};
}

void ScoreInTournament(ServedPlayer& player, int32_t honourWon) {
  const auto course = FindCourse(player);
  if (!course || player.nowMs >= course->Fighting().end) return;
  Fights& fights = player.account.tournament->fights;
  if (std::ssize(fights) >= course->fightsForScoring) return;
  fights.push_back({.time = player.nowMs, .points = std::max(honourWon, 0)});
  TellOfStanding(player, *course, player.Clide(), StandingAt(*course, fights, player.nowMs));
}

void AdvanceTournament(ServedPlayer& player) {
  const auto course = FindCourse(player);
  if (!course) return;
  const int64_t toldTime = std::max(player.account.contestsToldTime, course->record.startTime);
  for (const TimedStage& stage : course->stages) {
    if (stage.start <= toldTime || stage.start > player.nowMs) continue;
    const model::ContestTO state = DescribeStage(player, *course, stage, stage.start);
    TellOfStage(player, state);
    if (stage.stage->type == config::ContestStageType::ContestStagePost) {
      GrantPrize(player, stage, state);
    }
  }
  const TimedStage& current = FindCurrent(course->stages, player.nowMs);
  if (current.stage == course->Fighting().stage) TellOfOthers(player, *course);
  if (current.stage->type == config::ContestStageType::ContestStageFinished) {
    player.account.tournament = nullptr;
  }
}

std::optional<model::ContestTO> DescribeTournament(ServedPlayer& player) {
  const auto course = FindCourse(player);
  if (!course) return std::nullopt;
  return DescribeStage(player, *course, FindCurrent(course->stages, player.nowMs), player.nowMs);
}

}  // namespace vorn
