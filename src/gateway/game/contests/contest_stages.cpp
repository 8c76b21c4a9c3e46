/*
 * Works out the timetable of a contest from its config and a start time, each stage beginning
 * where the one before it ends, so where it stands is computed again instead of stored. A stage
 * found there goes into NameStage for the state that clients are told, and Tell carries that state
 * to the clides named. The prizes and the entry check are read from the same config. TimedStage
 * points into that config, which must outlive the list.
 */
#include "gateway/game/contests/contest_stages.h"

#include <algorithm>
#include <limits>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "gateway/game/grants.h"
#include "gateway/game/served_player.h"
#include "gateway/game/society/bots.h"
#include "gateway/game/society/news.h"
#include "model/contests/reward_buckets.h"
#include "model/requirements/requirements.h"
#include "records/config/meta.h"

namespace vorn {

using commands::NotificationTO;
using commands::NotificationType;

bool MayEnter(ServedPlayer& player, std::string_view contestTemplateId, config::ContestType type) {
  const config::ContestTemplate* contest = player.Data().GetContestById(contestTemplateId);
  return contest && contest->type == type &&
         Requirements::Eval(contest->displayRequirements(), {player.User()}) &&
         Requirements::Eval(contest->enrollRequirements(), {player.User()});
}

// A duration of zero or less means that the stage never ends, written as the largest int64_t.
// Otherwise a start of 5000 and a duration of 60 seconds give an end of 65000.
int64_t FindStageEnd(ServedPlayer& player, const config::ContestStage& stage, int64_t start) {
  const int64_t seconds = player.User().Context().device.resolveSeconds(stage.envDurationSeconds);
  return seconds > 0 ? start + seconds * 1000 : std::numeric_limits<int64_t>::max();
}

int64_t ShowEnd(int64_t stageEnd) {
  return stageEnd == std::numeric_limits<int64_t>::max() ? 0 : stageEnd;
}

std::vector<TimedStage> ListStages(ServedPlayer& player, const config::ContestTemplate& contest,
                                   int64_t start) {
  std::vector<TimedStage> stages;
  for (const config::ContestStage& stage : contest.stages) {
    stages.push_back({&stage, start, FindStageEnd(player, stage, start)});
    start = stages.back().end;
    // Stages after one without an end could never begin, and adding a duration to the largest
    // int64_t would overflow. Durations of 60, 0 and 30 seconds therefore give two stages, not
    // three.
    if (start == std::numeric_limits<int64_t>::max()) break;
  }
  return stages;
}

const TimedStage* FindStage(const std::vector<TimedStage>& stages, config::ContestStageType type) {
  return Find(stages, [type](const TimedStage& each) { return each.stage->type == type; });
}

// Looks for the first stage that starts after `time` and steps back one, so a stage is current
// from its very start: with starts 1000 and 5000, 4999 gives the first and 5000 the second. The
// last one stays current after its end. The list must not be empty.
const TimedStage& FindCurrent(const std::vector<TimedStage>& stages, int64_t time) {
  const auto next =
      std::ranges::find_if(stages, [time](const TimedStage& stage) { return stage.start > time; });
  return next == stages.begin() ? stages.front() : *std::prev(next);
}

model::ContestTO NameStage(const std::string& id, const config::ContestTemplate& contest,
                           const TimedStage& stage) {
  return {.id = id,
          .contestTemplateId = contest.id,
          .contestStage = stage.stage->id,
          .stageStartTime = stage.start,
          .expectedStageEndTime = ShowEnd(stage.end)};
}

void TellOfStage(ServedPlayer& player, const model::ContestTO& state) {
  TellOfStage(player, {player.Clide()}, state);
}

void TellOfStage(ServedPlayer& player, std::vector<std::string> clides,
                 const model::ContestTO& state) {
  Tell(player, {.notification = NotificationTO{.type = NotificationType::ContestStageChange,
                                               .contestStateChange = state},
                .clides = std::move(clides)});
}

void TellOfParticipant(ServedPlayer& player, std::vector<std::string> clides,
                       const model::ContestParticipantUpdateTO& update) {
  Tell(player, {.notification = NotificationTO{.type = NotificationType::ContestParticipantUpdate,
                                               .contestParticipantUpdate = update},
                .clides = std::move(clides)});
}

void TellOfLateBattle(ServedPlayer& player) {
  const auto& saying = player.Service().Own().lateBattle;
  if (saying) TellInWords(player, TextFor(player, *saying));
}

std::vector<std::string> ListRealMembers(const ServedPlayer& player,
                                         const gateway::AllianceRecord& alliance,
                                         int64_t joinedBy) {
  std::vector<std::string> clides;
  for (const model::AllianceMemberTO& member : alliance.members) {
    if (member.joinDate <= joinedBy && !player.Service().FindOwnPlayer(member.clide)) {
      clides.push_back(member.clide);
    }
  }
  return clides;
}

// Matches by template, not by contest id, so it catches news of whichever run came before. Call it
// before the new run tells anything, or that would be dropped too.
void ForgetStages(ServedPlayer& player, const std::string& contestTemplateId) {
  std::erase_if(player.society.news, [&](const gateway::News& news) {
    const model::ContestTO* state = news.notification->contestStateChange.get();
    return state && state->contestTemplateId == contestTemplateId &&
           Contains(news.clides, player.Clide());
  });
}

void GrantPrizes(ServedPlayer& player, const config::ContestStage& stage, int64_t place,
                 config::RewardSourceType source) {
  for (const auto& prize : stage.stageSuccessfulRewards) {
    if (IsEarnedAtRank(*prize, place)) Grant(player, {&prize, 1}, {source, stage.id});
  }
}

}  // namespace vorn
