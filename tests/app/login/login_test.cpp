// The login behind the curtain: its downloads, its failures, and the world that it ends in.
#include <gtest/gtest.h>

#include <algorithm>

#include "app/login/loading_task.h"
#include "app/support/played_game.h"
#include "config/game_data.h"
#include "engine/widgets/controls/progress_bar.h"
#include "foundation/collections/lists.h"
#include "net/commands/battle/attack_player_command.h"
#include "platform/application.h"
#include "records/config/bundles.h"
#include "session/session.h"
#include "sim/battle/setups/attacks/pvp_world_setup.h"
#include "sim/world/tile_world.h"
#include "view/travel/scene_transitions.h"

namespace vorn {
namespace {

// The handle is taken in the first frames and compared at the end, so a second curtain in between
// would be noticed. The bar's value is copied in each round while it is shown, because the last
// one seen is what counts once the curtain starts to fade.
TEST(LoginSequence, OneCurtainStaysDownAllTheWayAndItsBarEndsNearlyFull) {
  PlayedGame game;
  game.RunFrames();
  const Handle<Transition> curtain = Transition::Find();
  float bar = 0;
  game.RunUntil([&] {
    const ProgressBar* shown = curtain->Object().GetInChildren<ProgressBar>();
    if (shown) bar = shown->Value();
    return Transition::State() == TransitionState::FadingOut;
  });
  EXPECT_EQ(Transition::Find(), curtain.Get());
  EXPECT_TRUE(Session::Find() && Scenes().AtHomeLand());
  EXPECT_GT(bar, 0.5f);
}

// Five faults are enough for one login that gives up and one that gets through. The first uses
// three, which is its limit, and shows the dialog. After Continue the remaining two fail and the
// third download succeeds, so the count is three again.
TEST(LoginSequence, ABundleMayFailTwiceButNotThreeTimes) {
  PlayedGame game;
  game.gateway->Content().faults.Add("shared.assetbundle", DownloadFault::Damaged, 3 + 2);
  EXPECT_EQ(game.AwaitDialog(), "Failed to download a part of the game\n(31)");
  EXPECT_EQ(game.TakeDownloads("shared.assetbundle"), 3u);
  // The failure ends the login before the world is loaded.
  EXPECT_EQ(game.log.Count("Running task WorldLoadingTask"), 0u);
  EXPECT_EQ(game.log.TakeProblems().size(), 1u);

  game.Tap("Continue");
  EXPECT_TRUE(game.RunUntilHome());
  EXPECT_EQ(game.TakeDownloads("shared.assetbundle"), 3u);
}

// The first login after the publication downloads the new config, and the second finds it kept and
// downloads nothing, hence 1 and then 0. The cap of 77 tells in both cases that the new one is in
// use.
TEST(LoginSequence, ANewConfigIsFetchedOnceAndKept) {
  PlayedGame game;
  ASSERT_TRUE(game.RunUntilHome());
  // Drops the counts of the first login, which would otherwise be added to those below.
  game.TakeDownloads("");
  auto newer =
      veskel::FromBytes<config::GameConfig>(PackagedResources().ReadRequired("gameconfig"));
  newer.globals->stonesCap = 77;
  game.gateway->Publish(std::move(newer));
  for (const size_t downloads : {1, 0}) {
    game.StartProgram();
    ASSERT_TRUE(game.RunUntilHome());
    EXPECT_EQ(Online().Data().Globals().stonesCap, 77);
    EXPECT_EQ(game.TakeDownloads("/config/"), downloads);
  }
}

// Reads the cap right after each start, before the login has run, which tells which config the
// program took from its own storage. A refused connection and a server error leave the new config
// in use. A program killed between profile and home doesn't: the next start goes without it, and
// gets 77 back from the login that reaches home.
TEST(LoginSequence, AConfigThatNeverLedHomeIsNotUsedAgain) {
  PlayedGame game;
  ASSERT_TRUE(game.RunUntilHome());
  auto newer =
      veskel::FromBytes<config::GameConfig>(PackagedResources().ReadRequired("gameconfig"));
  newer.globals->stonesCap = 77;
  game.gateway->Publish(std::move(newer));
  game.StartProgram();
  ASSERT_TRUE(game.RunUntilHome());
  const auto stonesCap = [&] { return Config::Globals().stonesCap; };

  game.gateway->RefuseConnections(true);
  game.StartProgram();
  EXPECT_TRUE(game.AwaitDialog().starts_with("Could not connect to server"));
  game.gateway->RefuseConnections(false);
  game.StartProgram();
  EXPECT_EQ(stonesCap(), 77) << "a lost connection is no reason";
  // The error has to fall into a login that is marked as under way, or it would say nothing about
  // how that mark is treated.
  ASSERT_TRUE(game.RunUntil([&] { return game.Program().settings.loginUnderWay.Get(); }));
  Online().Errors().Throw({.errorCode = 11});
  EXPECT_NE(game.AwaitDialog(), "");
  EXPECT_EQ(game.log.TakeProblems().size(), 1u);
  game.StartProgram();
  EXPECT_EQ(stonesCap(), 77) << "nor are busy servers";
  // The profile has arrived but home has not been reached, and in this state the program is
  // killed.
  ASSERT_TRUE(game.RunUntil([] { return Session::HasProfile(); }));
  game.KillProgram();
  game.StartProgram();
  EXPECT_NE(stonesCap(), 77);
  EXPECT_TRUE(game.RunUntilHome());
  EXPECT_EQ(stonesCap(), 77);
}

// The published list names another hash for the shared bundle, one that the gateway can't serve.
// The login that brings the list fails on it right away, and the request for the new hash shows
// that the list was already in use.
TEST(LoginSequence, ANewBundleListCountsFromTheLoginThatBringsIt) {
  PlayedGame game({.draws = false, .setUp = [](Game& program) {
                     program.config.clientFeatures.DebugForceFeatureEnabled(
                         ClientFeatureType::StreamingAssetBundles, true);
                   }});
  ASSERT_TRUE(game.RunUntilHome());
  assetbundlesconfig::AssetBundlesConfig list = Config::AssetBundlesConfig();
  Find(list.bundles_Android, [](auto& each) {
    return each.id == "shared.assetbundle";
  })->mavelHash = "of-its-next-edition";
  game.gateway->Publish(std::move(list));
  game.StartProgram();
  EXPECT_EQ(game.AwaitDialog(), "Failed to download a part of the game\n(31)");
  EXPECT_GT(game.TakeDownloads("of-its-next-edition"), 0u);
  game.log.TakeProblems();
}

// The gateway stops before the login has got its answer. The player has to see a dialog with no
// world behind it, and the run must not be recorded as a successful load. With the gateway back,
// Continue leads home in the same program.
TEST(LoginSequence, ASyncWithoutAnAnswerShowsNoEmptyBase) {
  PlayedGame game;
  ErrorIncidents& errors = game.Program().process.errors;
  // With this reason set the error doesn't restart the program, so the state that it left behind
  // can be looked at.
  errors.reasonsToPreventRestartOnErrors = {PreventRestartOnErrorReasons::Editor};
  game.gateway.Stop();
  EXPECT_TRUE(game.AwaitDialog().starts_with("That needs a connection"));
  EXPECT_FALSE(PrimaryWorld());
  EXPECT_FALSE(game.Program().settings.WasPreviousSuccessfulLoadSameVersion());
  game.log.TakeProblems();  // the restart that was prevented

  errors.Pop();
  game.gateway.Start();
  game.Tap("Continue");
  EXPECT_TRUE(game.RunUntilHome());
}

TEST(LoginSequence, ATaskThatThrowsIsAnIncident) {
  struct BrokenTask : LoadingTask {
    using LoadingTask::LoadingTask;
    FrameRoutine Load() override {
      // Throws a frame later, so the exception comes out of the running routine and not out of the
      // call to StartLoad.
      co_await NextFrame();
      throw std::runtime_error("it broke");
    }
  };
  PlayedGame game;
  ASSERT_TRUE(game.RunUntilHome());
  Session::Instance().Keep<BrokenTask>(Session::Instance()).StartLoad();
  EXPECT_EQ(game.AwaitDialog(), "Something went wrong…\n(99)");
  EXPECT_NE(game.log.TakeProblems().at(0).find("BrokenTask failed: it broke"), std::string::npos);
}

// Finds an opponent, enters the battle and starts the program anew in the middle of it. The login
// then offers the same battle, recognised by its defender's name. A battle whose id is marked as
// unsavable is not returned to: that login ends at home.
TEST(LoginSequence, EndsInTheBattleThatWasInterrupted) {
  PlayedGame game;
  ASSERT_TRUE(game.RunUntilHome());
  FindPlayerToAttackPvPCommand search(Online(), &Data().battleZoneConfig.front());
  const VornServiceResult found = search.Execute();
  // The world's setup is made from the search's answer, so the command has to have gone through
  // first.
  ASSERT_TRUE(game.Flush());
  Scenes().GoToWorldSetup(search.MakeWorldSetup(found));
  const auto inBattle = [] {
    return Session::Find() && Scenes().AtBattle() && !Scenes().TravellingOrTransitioning();
  };
  ASSERT_TRUE(game.RunUntil(inBattle));
  const std::string defender = PrimaryWorld()->Setup().Defender()->name;

  game.StartProgram();
  EXPECT_TRUE(game.AwaitDialog().starts_with("You can still win it"));
  game.Tap("Continue");
  ASSERT_TRUE(game.RunUntil(inBattle));
  EXPECT_EQ(PrimaryWorld()->Setup().Defender()->name, defender);
  EXPECT_EQ(game.log.Count("Transition label: Returning to battle…"), 1u);

  const auto& setup = dynamic_cast<const PVPWorldSetup&>(PrimaryWorld()->Setup());
  // The setup belongs to the running world, so its id is copied into the settings, and these are
  // saved, before the program starts anew.
  Online().Settings().unsavableBattle.Set(setup.battleId);
  Online().Settings().Save();
  game.StartProgram();
  EXPECT_TRUE(game.RunUntilHome());
}

}  // namespace
}  // namespace vorn
