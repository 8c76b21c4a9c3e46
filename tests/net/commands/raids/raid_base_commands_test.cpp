/*
 * Covers the commands around a raid base: taking and returning its lock, and asking for its stats
 * and contribution leaderboard. The lock tests follow the shared record OnlineState::raids, in
 * which isLocking is true while a lock request is open and eventId and baseId name the base held.
 * The reply to the lock settles that record, and the unlock is sent with the ids taken from it.
 */
#include "net/commands/raids/raid_base_commands.h"

#include <gtest/gtest.h>

#include "model/events/user_event_points.h"
#include "net/commands/raids/raid_client.h"

namespace vorn {
namespace {

TEST(RaidLock, IsAskedForUntilTheCommandEndsAndThenGivenBack) {
  for (const Start start : {Start::LoggedIn, Start::Mocked}) {
    RaidClient client(start);
    RaidState& raids = client.Online().raids;
    const auto result = AllianceRaidBaseLockCommand::Enqueue(client.Online(), "endless", "fort");
    EXPECT_TRUE(raids.isLocking);
    EXPECT_EQ(client.Last().lockRaidBase->baseId, "fort");
    client.Flush();
    EXPECT_TRUE(result.value().Finished());
    EXPECT_FALSE(raids.isLocking);

    // The arguments come from the very record whose baseId the command empties at once, yet the
    // request must still name the fort.
    AllianceRaidBaseUnlockCommand::Enqueue(client.Online(), raids.eventId, raids.baseId);
    EXPECT_EQ(client.Last().unlockRaidBase->baseId, "fort");
    EXPECT_EQ(raids.baseId, "");
  }
}

TEST(RaidLock, OfSomebodyElseIsNotGivenBack) {
  RaidClient client;
  AllianceRaidBaseLockCommand::Enqueue(client.Online(), "endless", "fort");
  // ALREADY_LOCKED leaves baseId empty, so no lock is on record that could be given back later.
  client.Answer("lockRaidBase { lockAttemptStatus: LockAttemptStatus_ALREADY_LOCKED }");
  EXPECT_EQ(client.Online().raids.baseId, "");
}

TEST(RaidLock, NothingIsAskedWithoutARaidOrAnAlliance) {
  for (const bool hasAlliance : {true, false}) {
    RaidClient client;
    // Replaces the live event by one without the base and raid settings that RaidClient adds. The
    // other pass keeps the raid and takes the alliance away instead.
    if (hasAlliance) SetLive(client.Context(), EndlessEvent());
    if (!hasAlliance) client.User().SetAllianceMembership(nullptr);
    client.Flush();
    OnlineState& online = client.Online();
    EXPECT_FALSE(AllianceRaidBaseLockCommand::Enqueue(online, "endless", "fort"));
    EXPECT_FALSE(
        AllianceRaidBaseContributionLeaderboardCommand::Enqueue(online, "endless", "fort"));
    AllianceRaidBaseUnlockCommand::Enqueue(online, "endless", "fort");
    AllianceRaidBaseStatsCommand::Enqueue(online, "endless");
    EXPECT_TRUE(client.Queued().empty());
    EXPECT_FALSE(online.raids.isLocking);
  }
}

TEST(RaidBaseStats, AreAskedForOnceASecondAndSurviveAnEmptyReply) {
  RaidClient client;
  UserEventPoints& points = client.User().EventPoints();
  for (const char* reply :
       {R"(allianceRaidBaseStats { stats { id: "fort" pointsRemaining: 70 } })", ""}) {
    client.Pass(std::chrono::seconds(2));
    // Two refreshes a second apart leave a single request in the queue. The second pass gets an
    // empty reply and must still find the 70 points of the first.
    points.RefreshRaidBaseStats();
    client.Pass(std::chrono::seconds(1));
    points.RefreshRaidBaseStats();
    EXPECT_EQ(client.QueuedTypes(), std::vector{ReqRepType::AllianceRaidBaseStats});
    client.Answer(reply);
    EXPECT_EQ(points.GetAllianceRaidBaseStats("fort").pointsRemaining, 70);
  }
}

}  // namespace
}  // namespace vorn
