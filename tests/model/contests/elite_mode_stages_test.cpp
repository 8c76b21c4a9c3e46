/*
 * Follows the elite contest through its days: the honour each one takes, the news of its end and
 * of the next start, and the invitation after a battle. Honour changes as soon as a state arrives,
 * while announcements wait for LookUp unless the player is watching. Since "day2" repeats, payment
 * and news depend on the round, not on the stage alone.
 */
#include "model/contests/elite_mode_stages.h"

#include <gtest/gtest.h>

#include <tuple>

#include "foundation/logging/captured_log.h"
#include "model/contests/contest_fixture.h"
#include "model/contests/finished_pvp_battle.h"
#include "model/profile/user_rooster_data.h"

namespace vorn {
namespace {

using config::ResourceType;

TEST(EliteMode, EachDayIsPaidForOnceWhenItIsOver) {
  CapturedLog log;
  ContestPlayer player;
  player.user.resources.Set(ResourceType::Honour, 1100);
  // Each row gives the honour after its state. Day 1 takes 10 when round 2 begins, rounds 2 and 3
  // take 20 each when they are over, and a repeated state takes nothing: 1100, 1090, 1070, 1050.
  const std::tuple<const char*, int, int32_t> days[] = {
      {"day1", 1, 1100}, {"day2", 2, 1090}, {"day2", 2, 1090},
      {"day2", 3, 1070}, {"day2", 3, 1070}, {"post", 3, 1050},
  };
  for (const auto& [stage, round, honour] : days) {
    player.Live(player.State("elite", stage, EliteDay(round)));
    EXPECT_EQ(player.user.resources.Get(ResourceType::Honour), honour) << stage << round;
  }
  EXPECT_EQ(player.Contests().EliteMode().GetContextualButtonText(), "Cooldown 1h");

  player.Live(player.State("elite", "day1", EliteDay(1)));
  const EliteModeStage& elite = player.Contests().EliteMode();
  EXPECT_EQ(elite.BestStreak(), 3);
  // The threshold of 1000 and the 10 that day 1 will take.
  EXPECT_EQ(elite.GetRequiredHonor(), 1010);
  EXPECT_EQ(elite.GetContestStageFromRound(1)->id, "day1");
  // Past the configured days the last one repeats.
  EXPECT_EQ(elite.GetContestStageFromRound(10)->id, "day2");
}

TEST(EliteMode, TheEndOfADayIsToldAtOnceToWhoWatchesAndItsStartOnlyWhileItLasts) {
  CapturedLog log;
  ContestPlayer player;
  player.Load(player.State("elite", "day1", EliteDay(1)));
  player.Screen().showsEliteMode = true;
  player.Live(player.State("elite", "day2", EliteDay(2)));
  EXPECT_EQ(player.lastAnnounced, &player.Contests().EliteMode());
  // Day 2 lasts one hour, so its "[dawn]" is out of date by now and is dropped.
  player.now += std::chrono::hours(1);
  EXPECT_EQ(player.LookUp(), "[won]");
}

TEST(EliteMode, TwoDaysJudgedAtOnceAreToldOneByOne) {
  CapturedLog log;
  ContestPlayer player;
  player.Load(player.State("elite", "day2", EliteDay(4)));
  std::vector<int32_t> told;
  const Subscription onNews = player.context.events.contestAnnounced.Subscribe(
      [&](const auto&) { told.push_back(player.Contests().EliteMode().ToldDay().round); });
  // Round 5 ends day 4 and round 6 ends day 5. Both wait, so ToldDay has to change between the two
  // announcements.
  for (const int32_t round : {5, 6}) player.Live(player.State("elite", "day2", EliteDay(round)));
  player.LookUp();
  EXPECT_EQ(told, (std::vector{4, 5}));
}

TEST(EliteMode, AFirstDayTellsOfNoneBeforeIt) {
  CapturedLog log;
  for (const auto& [stage, round, news] :
       {std::tuple("day1", 1, ""), {"day2", 2, "[won] [dawn]"}}) {
    ContestPlayer player;
    player.user.RoosterData().SetRoosterCount(RoosterType::EliteDayToldTime, 1);
    player.Contests().Retell(player.State("elite", stage, EliteDay(round)));
    EXPECT_EQ(player.LookUp(), news);
  }
}

TEST(EliteMode, InvitesAfterTheBattleThatCrossesTheThreshold) {
  // The honour is the one after a gain of 20. 1019 comes from 999 and crosses 1000; 1020 comes
  // from 1000, which was already enough.
  const std::tuple<int32_t, bool, const char*> cases[] = {
      {1000, true, "[invitation]"},
      {1019, true, "[invitation]"},
      {1020, true, ""},
      {999, true, ""},
      {1010, false, ""},
  };
  CapturedLog log;
  for (const auto& [honourAfter, onTheLadder, news] : cases) {
    ContestPlayer player;
    player.user.resources.Set(ResourceType::Honour, honourAfter);
    player.Contests().OnBattleFinished({.advancePvpBattleStage = onTheLadder, .honour = 20});
    EXPECT_EQ(player.LookUp(), news) << honourAfter;
    EXPECT_EQ(player.user.resources.Get(ResourceType::Honour), honourAfter);  // it is never capped
  }
}

}  // namespace
}  // namespace vorn
