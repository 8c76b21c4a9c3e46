#include <gtest/gtest.h>

#include "app/support/played_game.h"
#include "platform/sign_in/stand_in_game_services.h"
#include "screens/player/sign_in/vorn_social.h"
#include "session/session.h"

namespace vorn {
namespace {

TEST(SignIn, ASlowServiceHoldsUpNoLoginAndItsLateAnswerCounts) {
  constexpr SocialService kGames = SocialService::GooglePlay;
  PlayedGame game;
  const auto status = [&] { return game.Program().settings.GetSocialStatus(kGames); };
  ASSERT_TRUE(game.RunUntilHome());
  EXPECT_EQ(status(), SocialStatus::LoginDisabled) << "nobody is signed in at first";

  Service<StandInGameServices>().chooseAccount = [](const auto&, const auto& chosen) {
    chosen("Ada");
  };
  Service<VornSocial>().InGameLogin(kGames, {});
  ASSERT_TRUE(game.RunUntil([] { return Session::Instance().IsStopped(); }));
  ASSERT_TRUE(game.RunUntilHome());
  const std::string id = Online().ports.socialIdentity().googlePlayId;
  EXPECT_NE(id, "");

  game.Program().settings.SetSocialStatus(kGames, SocialStatus::Unknown);
  game.StartProgram();
  Service<StandInGameServices>().faults.delaySeconds = 25;
  ASSERT_TRUE(game.RunUntilHome());
  EXPECT_EQ(VornSocial::GetId(kGames), "");
  EXPECT_EQ(status(), SocialStatus::Unknown);
  game.RunSeconds(25);
  EXPECT_EQ(status(), SocialStatus::LoginEnabled);
  EXPECT_EQ(VornSocial::GetId(kGames), id);

  game.Program().settings.devLogin.Set(true);
  EXPECT_EQ(VornSocial::GetId(kGames), "");
}

}  // namespace
}  // namespace vorn
