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
  const std::string kept = client.folder.ReadRequired("local/OfflineProfile.bytes");
  EXPECT_NE(kept.find("Corwin"), std::string::npos);
}

TEST(MockedPlay, GivesWhatAServerWouldGrant) {
  TestClient client({.editConfig =
                         [](config::GameConfig& config) {
                           config.globals->squadsAllowed = 2;
                           config.globals->combinedPowerToSquadSlots.clear();
                         },
                     .start = Start::Mocked});
  for (const char* quest : {"quest-core", "quest-space-bridge"}) {
    client.Context().Actions().CompleteQuest(client.User(), *client.Data().GetQuestById(quest));
  }
  EXPECT_EQ(client.User().PowerCores().Cores().size(), 2u);
  EXPECT_EQ(client.User().resources.Get(config::ResourceType::Premium), 200) << "of a crystal";

  RefreshSquadSlotUnlocksCommand::Enqueue(client.Online());
  client.RunFrames();
  EXPECT_EQ(client.User().profileExtra.unlockedSquadSlots, 2);
}

}  // namespace
}  // namespace vorn
