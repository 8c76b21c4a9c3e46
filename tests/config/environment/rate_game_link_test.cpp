/*
 * Shows that the link follows the selected environment: the single entry is for "prod", so there
 * is no URL until that is chosen.
 */
#include "config/environment/rate_game_link.h"

#include <gtest/gtest.h>

#include "config/language/client_texts.h"
#include "system/device/noting_opener.h"

namespace vorn {
namespace {

TEST(RateGameLink, IsThatOfTheSelectedServer) {
  ClientTexts client;
  config::GameConfig game;
  auto& link = game.globals.Ensure().rateGameLink.emplace_back();
  link.environment = "prod";
  link.value = "https://example.com/rate";
  client.config.gameHandle.Set(game);

  NotingOpener noting;
  EXPECT_FALSE(HasRateGameURL());
  GoToRateGameURL(noting.opener);
  client.app.SetEnvironment("prod");
  EXPECT_TRUE(HasRateGameURL());
  GoToRateGameURL(noting.opener);
  // One line in all, so the call made before "prod" was selected opened nothing.
  EXPECT_EQ(noting.Opened(), "https://example.com/rate\n");
}

}  // namespace
}  // namespace vorn
