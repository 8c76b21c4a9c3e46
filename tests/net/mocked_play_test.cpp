#include <gtest/gtest.h>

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

}  // namespace
}  // namespace vorn
