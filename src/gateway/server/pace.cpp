#include "gateway/server/pace.h"

#include <algorithm>
#include <string>

#include "records/config/game.h"
#include "records/config/live.h"

namespace vorn {
namespace {

std::string HastenedVersion(const std::string& version, int32_t pace) {
  return version + "-pace-" + std::to_string(pace);
}

}  // namespace

void Hasten(config::GameConfig& game, int32_t pace) {
  if (pace == 1) return;
  game.version = HastenedVersion(game.version, pace);
  for (config::ContestTemplate& contest : game.contests) {
    for (config::ContestStage& stage : contest.stages) {
      for (config::EnvironmentSeconds& duration : stage.envDurationSeconds) {
        // Without any the stage would never end.
        if (duration.value > 0) duration.value = std::max(duration.value / pace, 1);
      }
    }
  }
}

void Hasten(liveconfig::LiveConfig& live, int32_t pace) {
  if (pace == 1) return;
  live.version = HastenedVersion(live.version, pace);
  for (liveconfig::PointsEvent& event : live.pointsEvents) {
    for (uint64_t* time : {&event.visibleStartTime, &event.eventStartTime, &event.eventEndTime,
                           &event.visibleEndTime}) {
      *time = live.publishTimestamp + (*time - live.publishTimestamp) / static_cast<uint64_t>(pace);
    }
  }
}

}  // namespace vorn
