/*
 * Checks that the texts a player's query environment hands out follow the language, the published
 * texts and the faction of the client's translator.
 */
#include "model/profile/player_env.h"

#include <gtest/gtest.h>

#include "config/language/client_texts.h"
#include "model/context/demo_player.h"

namespace vorn {
namespace {

TEST(PlayerEnv, ItsTextsAreTheTranslators) {
  DemoPlayer player;
  ClientTexts client;
  client.config.player.faction = [] { return DemoGame().GetFactionConfigById("lumarch"); };
  client.settings.SetLanguage("de");
  client.Publish({{"castle", "Burg", "de"}, {"castle_L", "Sun Castle"}});

  const EntityTexts& texts = *GetQueryEnv(player.user).texts;
  EXPECT_EQ(texts.CurrentLanguage(), "de");
  EXPECT_TRUE(texts.HasTran("castle"));
  EXPECT_FALSE(texts.HasTran("castle_L"));
  // The last argument asks for the faction's variant: for lumarch that is "castle_L", found here
  // although HasTran denies it.
  EXPECT_EQ(texts.Tran("castle", {}, {}, true), "Sun Castle");
  EXPECT_EQ(texts.Tran("castle", {}, {}, false), "Burg");
}

}  // namespace
}  // namespace vorn
