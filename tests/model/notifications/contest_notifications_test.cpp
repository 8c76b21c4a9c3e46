/*
 * Plays contest notifications into the manager and reads what became of them from the war, the
 * alliance and the chat. The helper builds a stage change from a time and a contest state, and
 * each test checks only the final outcome, so order and period of arrival matter more than the
 * calls in between.
 */
#include <gtest/gtest.h>

#include "foundation/logging/captured_log.h"
#include "model/chat/chats_manager.h"
#include "model/contests/contest_fixture.h"
#include "model/contests/war_stages.h"
#include "model/notifications/notifications_manager.h"

namespace vorn {
namespace {

class ContestNotificationsTest : public testing::Test, public ContestPlayer {
 protected:
  using Type = commands::NotificationType;

  // Sent so many milliseconds into the session.
  static commands::NotificationTO StageChange(int64_t time, const model::ContestTO& state) {
    // The time doubles as the id, so changes with different times are never duplicates of each
    // other.
    return {.id = std::to_string(time),
            .type = Type::ContestStageChange,
            .timestamp = time,
            .contestStateChange = state};
  }

  CapturedLog log;
  NotificationsManager& manager = context.Notifications();
};

TEST_F(ContestNotificationsTest, AWarEndsUpInItsLatestStage) {
  const auto pre = StageChange(1, State("war", "pre", kWarProgress));
  const auto fight = StageChange(2, State("war", "fight", kWarProgress));
  // The older "pre" stands last in the batch and then comes once more. Neither may take the war
  // back from "fight", and the "post" of the sync below doesn't move it either.
  manager.Add({fight, pre}, NotificationPeriod::Live);
  manager.Add(pre, NotificationPeriod::Live);
  manager.Add(StageChange(3, State("war", "post", kWarProgress)), NotificationPeriod::AtSync);
  EXPECT_EQ(Contests().War().StageTemplate().id, "fight");

  manager.Add({.id = "4",
               .type = Type::WarProgress,
               .warProgress = State("war", "fight", R"(warProgress { warProgressItems {
                   alliance { id: "amber" } points: 33 } })")},
              NotificationPeriod::Live);
  EXPECT_EQ(Contests().War().GetProgressOfPlayerAlliance()->points, 33);
}

TEST_F(ContestNotificationsTest, ALeagueMayEarnTheAllianceItsNextLevelAndUseItUp) {
  int number = 0;
  for (const bool isEarned : {true, false}) {
    // The ids "1" and "2" differ, or the second message would be dropped as a repeat.
    manager.Add(
        {.id = std::to_string(++number),
         .type = Type::AllianceLeagueChange,
         .allianceLeagueChange =
             commands::AllianceLeagueChangeTO{
                 .newLeague = 2, .contestId = "the-league", .newLeaguePromotionEarned = isEarned}},
        NotificationPeriod::Live);
    EXPECT_EQ(user.GetAlliance()->info.leaguePromotionEarned, isEarned);
  }
}

TEST_F(ContestNotificationsTest, ARunningContestOpensItsRoomOfTheChat) {
  manager.Add({StageChange(1, State("cup", "fight")), StageChange(2, State("league", "post"))},
              NotificationPeriod::Live);
  std::string contests;
  for (const ChatChannel* room : context.Chat().GetRoomChannels())
    contests += room->contestId + ",";
  // Three rooms belong to no contest and give ",,,". The league's room precedes the cup's although
  // its message is the later one.
  EXPECT_EQ(contests, ",,,the-league,the-cup,");
}

}  // namespace
}  // namespace vorn
