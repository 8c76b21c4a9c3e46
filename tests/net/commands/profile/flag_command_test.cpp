/*
 * Checks that a change of the player's flag shows in the local profile before any reply, and that
 * a change of faction alone also queues a flag request with the avatar the client shows by then.
 */
#include "net/commands/profile/flag_command.h"

#include <gtest/gtest.h>

#include "model/profile/player_faction.h"
#include "model/profile/player_info.h"
#include "net/support/test_client.h"

namespace vorn {
namespace {

TEST(SetPersonalFlagCommand, ChangesTheAvatarAtOnceAndTellsTheServer) {
  TestClient client;
  const auto flag = FromText<config::PersonalFlag>(R"(avatar_id: "owl")");

  SetPersonalFlagCommand::CreateAndEnqueue(client.Online(), flag);

  // Both checks come before Flush, so they see the local change while the request is still waiting
  // in the queue.
  EXPECT_EQ(client.User().Info().Flag()->avatar_id, "owl");
  EXPECT_EQ(client.QueuedTypes(), std::vector{ReqRepType::SetPersonalFlag});
  client.Flush();
  EXPECT_EQ(client.server.Received().at(0).setPersonalFlag->flag->avatar_id, "owl");
}

TEST(SetPersonalFlagCommand, IsSentWhenTheAvatarNoLongerFitsTheFaction) {
  TestClient client;

  // No flag command is enqueued by hand: the change of faction has to lead to the request.
  client.User().Faction().SetFaction(client.Data().GetFactionConfigById("vorthane"));

  EXPECT_EQ(client.Queued().at(0).setPersonalFlag->flag->avatar_id,
            client.User().Info().Flag()->avatar_id);
}

}  // namespace
}  // namespace vorn
