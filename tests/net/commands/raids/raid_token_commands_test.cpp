/*
 * Covers how raid tokens are handed out: a fixed number when a raid begins, then one for every 600
 * seconds up to the cap of 5 set in RaidClient.
 */
#include "net/commands/raids/raid_token_commands.h"

#include <gtest/gtest.h>

#include "model/events/user_event_points.h"
#include "net/commands/raids/raid_client.h"

namespace vorn {
namespace {

TEST(RaidTokens, ARaidSeedsThemOnce) {
  RaidClient client;
  EXPECT_EQ(client.Tokens(), 3);
  // The raid was already seeded when the client was built, so starting it again queues nothing.
  client.User().EventPoints().StartNewRaidEvent();
  EXPECT_TRUE(client.Queued().empty());

  // Seeding sets the stock instead of adding to it: three tokens become one.
  StartNewRaidEventCommand::CreateAndEnqueue(client.Online(), "next", 1);
  EXPECT_EQ(client.Tokens(), 1);
  EXPECT_EQ(client.Last().startNewRaidEvent->raidTokenHarvestTime, client.Online().NowMs());
}

TEST(RaidTokens, WholePeriodsAreHarvestedUpToTheCap) {
  struct Case {
    int32_t held, secondsAgo, harvested;
  };
  RaidClient client;
  int64_t& harvestTime = client.User().profileExtra.allianceRaidTokenHarvestTime;
  // After 1500 seconds two whole periods are over and 300 seconds remain. After 9000 seconds 15
  // periods are over, but with 4 tokens held only one fits under the cap. A harvest time in the
  // future, as with -9000, gives nothing.
  for (const Case c : {Case{3, 599, 0}, Case{3, 600, 1}, Case{3, 1500, 2}, Case{4, 9000, 1},
                       Case{5, 1500, 0}, Case{3, -9000, 0}}) {
    SCOPED_TRACE(c.secondsAgo);
    client.User().resources.Set(config::ResourceType::AllianceRaidToken, c.held);
    const int64_t last = harvestTime = client.Online().NowMs() - c.secondsAgo * 1000;
    const size_t queued = client.Queued().size();
    HarvestRaidTokensCommand::TryCreateAndEnqueue(client.Online());
    EXPECT_EQ(client.Tokens(), c.held + c.harvested);
    // The time moves on by the periods that were paid out and not to the present, so the remaining
    // 300 seconds of the 1500 count towards the next token.
    EXPECT_EQ(harvestTime, last + c.harvested * 600'000);
    ASSERT_EQ(client.Queued().size(), queued + (c.harvested > 0));
    if (c.harvested == 0) continue;
    EXPECT_EQ(client.Last().harvestAllianceRaidTokens->harvestToTime, harvestTime);
  }

  client.User().resources.Set(config::ResourceType::AllianceRaidToken, 0);
  // The last case left the harvest time 9000 seconds ahead. After 9600 seconds one period of 600
  // is over, and FixedUpdate harvests it without a direct call of the command.
  client.Pass(std::chrono::seconds(9600));
  client.Online().FixedUpdate();
  EXPECT_EQ(client.Tokens(), 1);
}

}  // namespace
}  // namespace vorn
