#include "gateway/server/pace.h"

#include <gtest/gtest.h>

#include "records/config/game.h"
#include "records/config/live.h"
#include "records/support/text_records.h"

namespace vorn {
namespace {

TEST(Pace, DividesTheTimesOfContestsAndEvents) {
  auto game = FromText<config::GameConfig>(R"(
      version: "1" contests { id: "league"
        stages { envDurationSeconds { value: 7200 } envDurationSeconds { value: 30 } }
        stages { envDurationSeconds { value: 0 } } })");  // which never ends
  auto live = FromText<liveconfig::LiveConfig>(R"(
      version: "1" publishTimestamp: 5000
      timeLimitedBundles { endTime: 65000 }
      pointsEvents { visibleStartTime: 5000 eventStartTime: 65000 eventEndTime: 125000 })");
  Hasten(game, 60);
  Hasten(live, 60);
  const auto& stages = game.contests[0].stages;
  EXPECT_EQ(stages[0].envDurationSeconds[0].value, 120);
  EXPECT_EQ(stages[0].envDurationSeconds[1].value, 1);
  EXPECT_EQ(stages[1].envDurationSeconds[0].value, 0);
  EXPECT_EQ(live.pointsEvents[0].eventStartTime, 6000u);
  EXPECT_EQ(live.pointsEvents[0].eventEndTime, 7000u);
  EXPECT_EQ(live.timeLimitedBundles[0].endTime, 65000u);
  EXPECT_NE(game.version, "1");
}

}  // namespace
}  // namespace vorn
