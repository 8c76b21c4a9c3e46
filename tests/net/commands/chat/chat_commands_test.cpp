/*
 * Sends chat lines and checks both sides of each: the request in the queue and the echo in the
 * local channel. Plain whispers, the damage of a raid and shared replays all go through
 * SendChatCommand, which differs in the text, scope and actions it puts into the line. The
 * alliance client provides the player, the channels and a server that answers once it is told to.
 */
#include "net/commands/chat/chat_commands.h"

#include <gtest/gtest.h>

#include "model/chat/chats_manager.h"
#include "model/chat/replay_sharing.h"
#include "net/commands/alliance/alliance_client.h"

namespace vorn {
namespace {

TEST(SendChatCommand, EchoesTheLineAndSendsItSoon) {
  AllianceClient client("member");
  WhisperChannel& channel = client.Context().Chat().GetWhisperChannel("bo");
  SendChatCommand::CreateAndEnqueue(client.Online(), "Grüße", channel);

  EXPECT_EQ(veskel::ToJson(*client.Last().sendChat),
            R"({"message":"Grüße","scope":"Whisper","targetClide":"bo"})");
  EXPECT_EQ(channel.Chats().at(0)->GetBasicText(), "Grüße");
  // The user's own line appears at once but doesn't count as unread.
  EXPECT_EQ(channel.UnreadCount(), 0);
  // The quantity is 5 because characters are counted; in UTF-8 the same word takes 7 bytes.
  EXPECT_EQ(client.Tracked("chat.send").at(0),
            (AnalyticsParameters{{"ig_item_quantity", "5"}, {"ig_item_group", "Whisper"}}));
  client.server.answering = true;
  client.RunFrames(20);  // a second, where other commands wait for three
  EXPECT_EQ(client.server.Received().back().type, ReqRepType::SendChat);
}

TEST(SendChatCommand, TellsTheDamageOfARaid) {
  AllianceClient client("member");
  // Damage is held between 0 and 100 and written with two decimals, so 123.4 becomes 100.00 and -1
  // becomes 0.00. The name of the base is put in capitals.
  const std::pair<float, std::string> cases[] = {{123.4f, "100.00"}, {-1, "0.00"}, {7.5f, "7.50"}};
  for (const auto& [damage, written] : cases) {
    SendChatCommand::SendAllianceRaidDamageToChat(client.Online(), "North Gate", damage);
    EXPECT_EQ(client.Last().sendChat->message, written + "% - NORTH GATE");
  }
}

TEST(SendChatCommand, SharesABattleOfTheUserOnce) {
  AllianceClient client("member", {.editConfig = [](config::GameConfig& game) {
                          // Any entry with this id is removed before the new one is added, so the
                          // feature is there once and surely enabled.
                          std::erase_if(game.clientFeatures, [](const auto& feature) {
                            return feature.id == "ShareReplayButton";
                          });
                          auto& feature = game.clientFeatures.emplace_back();
                          feature.id = "ShareReplayButton";
                          feature.enabledNonDebug = true;
                        }});
  auto battle = FromText<model::BattleResultTO>(
      R"(battleId: "b1" type: BattleType_BTWar attackerClide: "bo" attackerName: "Bo")");
  const auto share = [&](ChatScope scope) {
    return SendChatCommand::ShareReplay(client.Online(), battle, scope, "");
  };
  EXPECT_FALSE(share(GetReplayScope(client.User(), battle)));  // he wasn't in it

  // The lambda holds the battle by reference, so this change reaches the next share: the user is
  // now the defender.
  battle.defenderClide = client.User().clide;
  ASSERT_TRUE(share(GetReplayScope(client.User(), battle)));
  const commands::ReqSendChat& line = *client.Last().sendChat;
  // The message is just a blank; what is shown comes from the action attached to the line.
  EXPECT_EQ(line.message, " ");
  EXPECT_EQ(line.scope, ChatScope::AllianceWarReplay);
  const auto* action = veskel::As<config::ShowReplayAction>(line.actions.at(0).get());
  // The user defended, so the opponent to be named is the attacker.
  EXPECT_EQ(action->opponentName, "Bo");
  EXPECT_TRUE(action->sharedByDefender);
  const auto& said = client.Context().Chat().GetScopeChannel(ChatScope::AllianceWarReplay).Chats();
  EXPECT_TRUE(said.back()->GetBasicText().ends_with("A battle to watch")) << "in each language";

  // Another scope doesn't help: the battle has been shared, and the queue still holds the one
  // line.
  EXPECT_FALSE(share(ChatScope::AllianceEvent));
  EXPECT_EQ(client.Queued().size(), 1u);
}

}  // namespace
}  // namespace vorn
