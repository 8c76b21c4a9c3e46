/*
 * Checks requirements that time alone can fulfil: a period between two dates and a rest since the
 * last battle. The fixture moves the player's clock and the queue of delayed calls together, so
 * watchers are called without real waiting. The tests evaluate a requirement and count the calls
 * of its watchers around the exact second at which the answer changes.
 */
#include "model/requirements/time_predicates.h"

#include <gtest/gtest.h>

#include "model/context/demo_player.h"
#include "model/requirements/requirements.h"
#include "model/rewards/user_records.h"
#include "records/config/requirement.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;

class TimeRequirement : public testing::Test {
 protected:
  // Both clocks go on.
  void Pass(std::chrono::milliseconds time) {
    // The clock goes first, so that a delayed call that comes due in Advance already sees the new
    // time.
    player.now += time;
    player.context.delayed.Advance(std::chrono::duration<double>(time).count());
  }

  // Counts the calls of a watcher.
  void Watch(const config::RequirementTemplate& requirement, int& calls, RequirementWatch& watch) {
    player.context.Predicates()
        .Create(&requirement)
        ->Watch(
            player.user, [&calls] { ++calls; }, watch);
  }

  DemoPlayer player;
};

TEST_F(TimeRequirement, HoldsBetweenTwoDates) {
  config::DateTimeRequirement requirement;
  requirement.startTime = 1000;
  // Both bounds belong to the period: 1000 and 2000 hold, 999 and 2001 do not. An end of 0 leaves
  // it open.
  const struct {
    uint64_t end;
    int64_t now;
    bool holds;
  } cases[] = {{0, 999, false},    {0, 1000, true},    {0, 1'000'000, true},
               {1000, 5000, true}, {2000, 2000, true}, {2000, 2001, false}};
  for (const auto& c : cases) {
    requirement.endTime = c.end;
    player.now = UnixMsToDateTime(c.now);
    EXPECT_EQ(Requirements::Eval(&requirement, {player.user}), c.holds) << c.end << " " << c.now;
  }
}

TEST_F(TimeRequirement, CallsEachWatcherWhenTheDateHasCome) {
  config::DateTimeRequirement requirement;
  requirement.id = "sale";  // so they share a predicate
  requirement.startTime = static_cast<uint64_t>(DateTimeToUnixMs(player.now + 90s));
  int first = 0, second = 0, gone = 0;
  RequirementWatch firstWatch, secondWatch;
  Watch(requirement, first, firstWatch);
  Watch(requirement, second, secondWatch);
  {
    // This watch ends with the block, and its watcher must not be called even though the shared
    // predicate lives on.
    RequirementWatch goneWatch;
    Watch(requirement, gone, goneWatch);
  }
  Pass(60s);
  player.now -= 20s;  // the server's clock was set back
  // The delayed calls have now advanced 91 s, past the 90 s, but the clock stands at 60 - 20 + 31
  // = 71 s. The wait has to be renewed for the remaining 19 s, and the next 20 s complete it.
  Pass(31s);
  EXPECT_EQ(first, 0) << "too early";
  Pass(20s);
  EXPECT_TRUE(Requirements::Eval(&requirement, {player.user}));
  EXPECT_EQ(first, 1);
  EXPECT_EQ(second, 1);
  EXPECT_EQ(gone, 0);
}

TEST_F(TimeRequirement, CountsFromTheEndOfTheLastBattle) {
  config::BattleInactiveRequirement requirement;
  requirement.timeSeconds = 300;
  const auto holds = [&] { return Requirements::Eval(&requirement, {player.user}); };
  EXPECT_TRUE(holds()) << "never fought";

  // The latest attack, 100 s ago, stands in the middle of the list, so the order of the entries
  // must not matter. Of the 300 s, 200 are left: 199 are too few and one more is enough.
  for (const auto ago : {400s, 100s, 500s}) {
    player.user.Records().recentAttacks.emplace_back().timestamp =
        DateTimeToUnixMs(player.now - ago);
  }
  EXPECT_FALSE(holds());

  int calls = 0;
  RequirementWatch watch;
  Watch(requirement, calls, watch);
  Pass(199s);
  EXPECT_EQ(calls, 0);
  Pass(1s);
  EXPECT_EQ(calls, 1);
  EXPECT_TRUE(holds());

  // A new battle calls the watcher at once, because the answer turns to false, and starts the 300
  // s again.
  SetFakeBattleTime(player.context);
  EXPECT_EQ(calls, 2);
  EXPECT_FALSE(holds());
  Pass(300s);
  EXPECT_EQ(calls, 3);
  EXPECT_TRUE(holds());
}

}  // namespace
}  // namespace vorn
