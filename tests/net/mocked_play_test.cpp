/*
 * Plays against a client started in mocked mode, where no login is made, and checks three things:
 * that the profile reaches the disk, that timers survive a clock set back, and that quest rewards
 * are paid out locally. Time moves only when a test calls RunFrames or Pass. A Restart leaves the
 * new session idle until StartPlayingMocked is called.
 */
#include <gtest/gtest.h>

#include "model/army/power_cores/player_power_cores.h"
#include "model/context/player_actions.h"
#include "net/commands/army/troop_commands.h"
#include "net/commands/profile/player_commands.h"
#include "net/support/test_client.h"

namespace vorn {
namespace {

TEST(MockedPlay, WhatHeDoesIsOnTheDiskSomeSecondsLater) {
  TestClient client({.start = Start::Mocked});
  ASSERT_TRUE(NamePlayerCommand::CreateAndEnqueue(client.Online(), "Corwin", true));
  client.RunFrames(6 * 20);
  // The name stands as plain text among the serialised bytes, so a substring search is enough.
  const std::string kept = client.folder.ReadRequired("local/OfflineProfile.bytes");
  EXPECT_NE(kept.find("Corwin"), std::string::npos);
}

TEST(MockedPlay, NoTimerStandsStillBecauseTheClockWasSetBackMeanwhile) {
  TestClient client({.start = Start::Mocked});
  client.User().resources.Set(config::ResourceType::Stones, 1);
  client.User().profileExtra.stonesHarvestTime = client.Online().NowMs();
  client.Restart(TestClient::Ending::Closed);
  client.Pass(std::chrono::hours(-24));
  client.Online().StartPlayingMocked();

  // The harvest time was stored before the clock went back a day. Measured by the device clock
  // alone it would lie in the future and no stone would come; one recharge must still turn 1 into
  // 2.
  client.Pass(std::chrono::seconds(client.Data().Globals().stoneRechargeTimeSeconds));
  client.Online().FixedUpdate();
  EXPECT_EQ(client.User().resources.Get(config::ResourceType::Stones), 2);

  // Nor while the game is closed.
  const DateTime before = client.Context().Now();
  client.Restart(TestClient::Ending::Closed);
  // Overwrites the time left by the last session with the device's, which is a day behind, so the
  // expected time cannot simply be a leftover.
  ServerTime::Instance().SetCurrentTime(DateTimeToUnixMs(DeviceClock::Now()));
  client.Pass(std::chrono::hours(5));
  client.Online().StartPlayingMocked();
  EXPECT_EQ(client.Context().Now(), before + std::chrono::hours(5));
}

TEST(MockedPlay, GivesWhatAServerWouldGrant) {
  TestClient client({.editConfig =
                         [](config::GameConfig& config) {
                           config.globals->squadsAllowed = 2;
                           config.globals->combinedPowerToSquadSlots.clear();
                         },
                     .start = Start::Mocked});
  const auto complete = [&client](const char* quest) {
    client.Context().Actions().CompleteQuest(client.User(), *client.Data().GetQuestById(quest));
  };
  complete("quest-core");
  complete("quest-space-bridge");
  const StoredResources& resources = client.User().resources;
  EXPECT_EQ(client.User().PowerCores().Cores().size(), 2u);
  EXPECT_EQ(resources.Get(config::ResourceType::Premium), 200) << "of a crystal";

  complete("quest-castle-2");
  // Read between the two completions, so that only the second grant is measured.
  const int32_t sparks = resources.Get(config::ResourceType::Spark);
  complete("quest-castle-2");
  EXPECT_EQ(resources.Get(config::ResourceType::Spark), sparks + 40) << "for a troop that he has";

  RefreshSquadSlotUnlocksCommand::Enqueue(client.Online());
  client.RunFrames();
  EXPECT_EQ(client.User().profileExtra.unlockedSquadSlots, 2);
}

}  // namespace
}  // namespace vorn
