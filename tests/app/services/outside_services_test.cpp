// Analytics, attribution and push, as start-up and login use them.
#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "app/app.h"
#include "app/support/played_game.h"
#include "model/profile/user_profile.h"
#include "platform/attribution/stand_in_attribution_sdk.h"
#include "session/session.h"
#include "ui/dialogs/root_ui.h"

namespace vorn {
namespace {

// A file that doesn't exist reads as an empty string, so the tests can't tell "not written" from
// "written empty".
std::string StandInFile(PlayedGame& game, const std::string& name) {
  return game.Program().machine.persistentData.Read("stand_ins/" + name).value_or("");
}

// The search goes on one character after each hit, so overlapping hits count too: "aa" is found
// twice in "aaa".
size_t CountInFile(PlayedGame& game, const std::string& name, std::string_view part) {
  const std::string text = StandInFile(game, name);
  size_t count = 0;
  for (size_t at = text.find(part); at != text.npos; at = text.find(part, at + 1)) ++count;
  return count;
}

// Includes the events that are still waiting to be sent, so an empty result means that nothing was
// even written down for later.
std::string AllReports(PlayedGame& game) {
  return StandInFile(game, "analytics.jsonl") + StandInFile(game, "analytics_unsent.json") +
         StandInFile(game, "attribution.json") + StandInFile(game, "social.jsonl");
}

// Neither a pause nor eleven seconds in front of the dialog may leave a trace. After the OK the
// attribution service has its consent, and its device id turns up in the analytics.
TEST(OutsideServices, HearNothingBeforeTheConsent) {
  PlayedGame game({.consented = false, .draws = false});
  game.AwaitDialog();
  game.Pause(std::chrono::seconds(1));
  game.RunSeconds(11);
  EXPECT_EQ(AllReports(game), "");

  game.Tap("OK");
  ASSERT_TRUE(game.RunUntilHome());
  game.RunSeconds(11);
  auto attribution = nlohmann::json::parse(StandInFile(game, "attribution.json"));
  EXPECT_EQ(attribution["consent"], "granted");
  EXPECT_GT(CountInFile(game, "analytics.jsonl", attribution["deviceId"].get<std::string>()), 0u);
  // Exactly one of each: app.start belongs to a time before the consent, yet it must be neither
  // lost nor reported twice.
  for (const char* event : {"app.start", "powercore.inventory", "combiner.available",
                            "powercore.building_equip", "performance.track.boottime"}) {
    EXPECT_EQ(CountInFile(game, "analytics.jsonl", event), 1u) << event;
  }
}

// Without a watcher nobody can answer the dialog, so the game goes home without any tap. Still no
// consent is assumed, in the first run or in the next.
TEST(OutsideServices, HearNothingOfARunThatAsksNobody) {
  PlayedGame game({.consented = false, .draws = false, .setUp = [](Game&) {
                     Service<App>().isWatched = false;
                   }});
  ASSERT_TRUE(game.RunUntilHome());
  game.RunSeconds(11);
  game.StartProgram();
  EXPECT_EQ(AllReports(game), "");
}

TEST(OutsideServices, UnsentEventsAndThePushTokenOutlastTheProgramAndNoSecretIsLogged) {
  PlayedGame game(
      {.draws = false, .setUp = [](Game& program) { program.app.analyticsKey = "sesame"; }});
  ASSERT_TRUE(game.RunUntilHome());
  const std::string push = StandInFile(game, "push.json");
  EXPECT_EQ(StandInFile(game, "analytics.jsonl"), "");

  game.StartProgram();
  ASSERT_TRUE(game.RunUntilHome());
  game.RunSeconds(11);
  EXPECT_EQ(CountInFile(game, "analytics.jsonl", "app.start"), 2u);
  EXPECT_EQ(CountInFile(game, "analytics.jsonl", "\"registration\""), 2u);
  EXPECT_EQ(StandInFile(game, "push.json"), push);
  // The push token and the analytics key may stand neither in the log nor in the events.
  for (const std::string& secret :
       {nlohmann::json::parse(push)["token"].get<std::string>(), std::string("sesame")}) {
    EXPECT_EQ(game.log.Count(secret), 0u);
    EXPECT_EQ(CountInFile(game, "analytics.jsonl", secret), 0u);
  }
}

// The code is delivered during set-up, before there is a home base, and is redeemed after the
// arrival. Neither text that isn't JSON nor a restart may bring another redemption.
TEST(OutsideServices, TheCodeOfAnAdvertisementIsRedeemedOnceAtHome) {
  PlayedGame game({.draws = false, .setUp = [](Game&) {
                     Service<StandInAttributionSdk>().Deliver(R"({"promoCode": "MYNAME"})");
                   }});
  ASSERT_TRUE(game.RunUntilHome());
  game.RunSeconds(3);
  EXPECT_EQ(game.log.Count("Adding event promocode.success"), 1u);

  Service<StandInAttributionSdk>().Deliver("no JSON");
  game.RunSeconds(1);
  Service<App>().Restart();
  game.RunSeconds(1);
  ASSERT_TRUE(game.RunUntilHome());
  game.RunSeconds(3);
  // The shorter text also matches a failure or any other promocode event, so a second attempt
  // would be counted even if it were turned down.
  EXPECT_EQ(game.log.Count("Adding event promocode"), 1u);
}

TEST(OutsideServices, TheGiftOfAnAdvertisementThatComesDuringARestartWaitsForTheHomeBase) {
  // Two gaps in a restart: no session exists, or it has its profile while the user isn't filled
  // yet. A gift that comes in either has to be kept until home is reached.
  bool (*const moments[])() = {[] { return !Session::Find(); },
                               [] { return Session::HasProfile() && !User().IsFilled(); }};
  for (const auto& isNow : moments) {
    PlayedGame game;
    ASSERT_TRUE(game.RunUntilHome());
    Service<App>().Restart();
    ASSERT_TRUE(game.RunUntil(isNow));
    Service<StandInAttributionSdk>().Deliver(R"({"promoCode": "OSTVALE"})");
    ASSERT_TRUE(game.RunUntilHome());
    EXPECT_TRUE(game.RunUntil([] { return RootUI::Instance().HasDialog(); })) << "with the gift";
  }
}

}  // namespace
}  // namespace vorn
