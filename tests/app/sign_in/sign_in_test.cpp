/*
 * Takes one player through signing in, a slow sign-in service, signing out and signing in again
 * during a battle. A changed account stops the session and a new login follows, so the test waits
 * for IsStopped and then for home after each change.
 */
#include <gtest/gtest.h>

#include "app/support/played_game.h"
#include "config/game_data.h"
#include "platform/sign_in/stand_in_game_services.h"
#include "screens/player/sign_in/vorn_social.h"
#include "session/session.h"
#include "sim/battle/setups/attacks/campaign_world_setup.h"
#include "view/travel/scene_transitions.h"

namespace vorn {
namespace {

TEST(SignIn, ASlowServiceHoldsUpNoLoginAndItsLateAnswerCounts) {
  constexpr SocialService kGames = SocialService::GooglePlay;
  PlayedGame game;
  const auto status = [&] { return game.Program().settings.GetSocialStatus(kGames); };
  ASSERT_TRUE(game.RunUntilHome());
  EXPECT_EQ(status(), SocialStatus::LoginDisabled) << "nobody is signed in at first";

  // Answers the choice of an account at once, in place of a player.
  Service<StandInGameServices>().chooseAccount = [](const auto&, const auto& chosen) {
    chosen("Ada");
  };
  Service<VornSocial>().InGameLogin(kGames, {});
  ASSERT_TRUE(game.RunUntil([] { return Session::Instance().IsStopped(); }));
  ASSERT_TRUE(game.RunUntilHome());
  const std::string id = Online().ports.socialIdentity().googlePlayId;
  EXPECT_NE(id, "");

  // With the status unknown, the next start has to ask the service again.
  game.Program().settings.SetSocialStatus(kGames, SocialStatus::Unknown);
  game.StartProgram();
  // Set before the new program runs a frame. Home is reached well within the 25 seconds, so the id
  // is still empty there and the status unknown; both are filled in once the answer comes.
  Service<StandInGameServices>().faults.delaySeconds = 25;
  ASSERT_TRUE(game.RunUntilHome());
  EXPECT_EQ(VornSocial::GetId(kGames), "");
  EXPECT_EQ(status(), SocialStatus::Unknown);
  game.RunSeconds(25);
  EXPECT_EQ(status(), SocialStatus::LoginEnabled);
  EXPECT_EQ(VornSocial::GetId(kGames), id);

  // Whoever gets tired of waiting may fight meanwhile. Then he logs in again when he is home.
  Service<VornSocial>().InGameLogout(kGames);
  ASSERT_TRUE(game.RunUntil([] { return Session::Instance().IsStopped(); }));
  ASSERT_TRUE(game.RunUntilHome());
  Service<StandInGameServices>().chooseAccount = [](const auto&, const auto& chosen) {
    chosen("Ada");
  };
  Service<VornSocial>().InGameLogin(kGames, {});
  game.RunSeconds(31);
  Scenes().GoToWorldSetup(std::make_unique<CampaignWorldSetup>(
      Online().Host(), *Data().GetCampaignLevelById("lone-watch")));
  ASSERT_TRUE(game.RunUntil([&] { return status() == SocialStatus::LoginEnabled; }));
  // The sign-in has succeeded by now, but the session may not be stopped under a battle. The stop
  // is put off until the player heads home.
  game.RunSeconds(2);
  EXPECT_FALSE(Session::Instance().IsStopped());
  EXPECT_TRUE(Scenes().AtBattle());
  Scenes().GoToHomeOrLastAttack();
  EXPECT_TRUE(game.RunUntil([] { return Session::Instance().IsStopped(); }));
  ASSERT_TRUE(game.RunUntilHome());

  // A developer's login hides the account that is signed in.
  game.Program().settings.devLogin.Set(true);
  EXPECT_EQ(VornSocial::GetId(kGames), "");
}

}  // namespace
}  // namespace vorn
