// Travels from world to world, in the whole game.
#include <gtest/gtest.h>

#include "app/support/played_game.h"
#include "model/profile/player_info.h"
#include "model/rewards/user_records.h"
#include "records/config/action.h"
#include "records/config/ui.h"
#include "records/support/text_records.h"
#include "session/session.h"
#include "sim/battle/setups/attacks/battle_world_setup.h"
#include "sim/battle/setups/attacks/debug_battle_setup.h"
#include "sim/battle/setups/world_session.h"
#include "sim/home/home_base.h"
#include "sim/host/world_presenter.h"
#include "ui/dialogs/root_ui.h"
#include "view/travel/scene_transitions.h"

namespace vorn {
namespace {

// Each test starts at home, offline. GoToBattle counts arrivals and ended worlds, which is how the
// tests tell a finished travel from one that was cut short.
struct Travel : testing::Test {
  void SetUp() override { ASSERT_TRUE(game.RunUntilHome()); }

  RoutineHandle GoToBattle() {
    auto setup = CreateDebugBattleSetup<BattleWorldSetup>(Online().Host(), User(), {});
    auto battle = std::make_unique<TileWorld>(std::move(setup));
    // Subscribed before the world is handed over, because after the move below it is no longer
    // ours to reach. A later call replaces the subscription with that of its own battle.
    onEnding = battle->ending.Subscribe([this] { ++battlesEnded; });
    return Scenes().GoToWorld(std::move(battle), [this] { ++arrivals; });
  }

  int arrivals = 0;
  int battlesEnded = 0;
  Subscription onEnding;
  // Declared last and so destroyed first, while the counters and the subscription that its worlds
  // report to still exist.
  PlayedGame game{{.offline = true, .draws = false}};
};

TEST_F(Travel, TheHomeStandsStillDuringABattleWhoseWorldEndsOnTheWayBack) {
  const TileWorld& home = *FindHomeTileWorld(User());
  const RoutineHandle travel = GoToBattle();
  // Taken right at departure: the home must not tick again until the player is back, not even in
  // the frames in which it is still the primary world.
  const uint32_t homeTicks = home.TickNumber();
  game.RunFrames();
  EXPECT_EQ(PrimaryWorld(), &home) << "while it departs";
  ASSERT_TRUE(game.RunUntil([&] { return !travel.IsRunning(); }));
  game.RunSeconds(1);
  EXPECT_EQ(arrivals, 1);
  EXPECT_TRUE(Online().ports.atBattle());
  EXPECT_GT(PrimaryWorld()->TickNumber(), 0u);
  EXPECT_EQ(home.TickNumber(), homeTicks);

  Online().Host().Presenter().GoToHomeOrLastAttack();
  // Asking to go home doesn't end the battle at once; its world lives on until the travel has left
  // it.
  EXPECT_EQ(battlesEnded, 0);
  ASSERT_TRUE(game.RunUntilHome());
  EXPECT_EQ(battlesEnded, 1);
  EXPECT_GT(home.TickNumber(), homeTicks);
}

// Breaks off the travel to the battle after 0, 1, 2 and more frames, in steps of 1 up to 60 and
// then of 13 (73, 86 and so on). The loop ends with the first travel that arrives before it is
// broken off.
TEST_F(Travel, ANewerOneEndsItAtAnyFrameAndNothingOfItStays) {
  game.Program().tunables.CanvasShuttles_BattleDeparture = false;
  int travels = 0;
  // The versus screen makes up most of it, and is the same in each of its frames.
  for (int frames = 0; arrivals == 0; frames += frames < 60 ? 1 : 13) {
    SCOPED_TRACE(frames);
    ASSERT_LT(frames, 600);
    GoToBattle();
    game.RunFrames(frames);
    Scenes().GoToHomeWorld();
    ASSERT_TRUE(game.RunUntilHome());
    // One ended world for each travel, so none is left behind and none ends twice.
    EXPECT_EQ(battlesEnded, ++travels);
    EXPECT_EQ(PrimaryWorld(), FindHomeTileWorld(User()));
  }
}

TEST_F(Travel, WaitsForAScriptWhichMaySendHimElsewhere) {
  constexpr char kScript[] = R"(
      requirements { id: "before-battle" [com.tavrin.vorn.config.contextRequirement] { context {
        [com.tavrin.vorn.config.preWorldLoadContext] { worldType: WorldType_BattleWorldType } } } }
      actionGroups { id: "0" requirement_id: "before-battle"
                     actionItems { actions { [com.tavrin.vorn.config.waitAction] {} } } })";
  // The script is laid over the packaged config, so the rest of the game's data stays as it is.
  game.Program().config.gameHandle.Set(veskel::FromBytes<config::GameConfig>(TextToBytes(
      config::GameConfig::kType, kScript, PackagedResources().ReadRequired("gameconfig"))));
  SequencePtr script;
  // The action blocks until somebody calls Next on its sequence. Holding the pointer here keeps
  // the travel waiting for as long as the test likes.
  Session::Instance().Actions().RegisterBlocking<config::WaitAction>(
      [&](const auto&, SequencePtr sequence) { script = std::move(sequence); });

  GoToBattle();
  game.RunSeconds(10);
  // Ten seconds later the script has begun, but the player is still at home without a curtain.
  ASSERT_TRUE(script);
  EXPECT_TRUE(Scenes().AtHomeLand());
  EXPECT_FALSE(Transition::Transitioning());

  // The newer travel comes while the old one still waits. When the script then goes on, the old
  // one must not arrive, and the context it set for its requirement must be gone.
  Scenes().GoToHomeWorld();
  script->Next();
  ASSERT_TRUE(game.RunUntilHome());
  EXPECT_EQ(arrivals, 0);
  EXPECT_FALSE(Session::Instance().Context().Contains([](const config::ClientContext& context) {
    return dynamic_cast<const config::PreWorldLoadContext*>(&context) != nullptr;
  }));
}

TEST_F(Travel, ABattleThatIsResumedGoesOnWhenItsScriptIsBrokenOff) {
  auto changed =
      veskel::FromBytes<config::GameConfig>(PackagedResources().ReadRequired("gameconfig"));
  changed.uiConfig->resumeBattleActions.emplace_back(config::WaitAction());
  game.Program().config.gameHandle.Set(std::move(changed));
  SequencePtr script;
  Session::Instance().Actions().RegisterBlocking<config::WaitAction>(
      [&](const auto&, SequencePtr sequence) { script = std::move(sequence); });
  GoToBattle();
  ASSERT_TRUE(game.RunUntil([&] { return arrivals == 1; }));

  WorldPresenter& presenter = Online().Host().Presenter();
  presenter.ShowResumeDialog(*PrimaryWorld());
  game.RunSeconds(1);
  // Closing the dialog starts the resume actions. The presenter goes on reporting it as open until
  // they are through, although nothing is on the screen.
  RootUI::Instance().CloseAllDialogs();
  ASSERT_TRUE(game.RunUntil([&] { return script != nullptr; }));
  game.RunSeconds(1);
  EXPECT_TRUE(presenter.IsResumeDialogOpen());
  // Drops the sequence without calling Next, as when a script is broken off. The presenter has to
  // notice that, or the battle would stay paused.
  script = nullptr;
  game.RunFrames(2);
  EXPECT_FALSE(presenter.IsResumeDialogOpen());
}

TEST_F(Travel, AnAttackWhoseReplayCannotBeHadIsPassedOverInSilence) {
  User().Info().SetSwitch("tutorialfinished", true, false);
  model::BattleResultTO& defence = User().Records().recentDefences.emplace_back();
  // A millisecond ahead of now, so the attack counts as newer than anything the player has seen.
  defence.timestamp = Online().NowMs() + 1;
  // A replay with nothing but its end, which can't be shown. The travel must come home all the
  // same, without a message.
  defence.replay.Ensure().inputs.emplace_back().type = model::PlayerInputTO::Type::Ended;
  const RoutineHandle travel = Scenes().GoToHomeOrLastAttack();
  EXPECT_TRUE(Transition::Transitioning()) << "while it is asked for";
  ASSERT_TRUE(game.RunUntil([&] { return !travel.IsRunning(); }));
  EXPECT_TRUE(game.RunUntilHome());
  EXPECT_EQ(game.log.Count("Show basic dialog"), 0u);
}

// Prefix and extension are dropped, the name gets a capital, and 0.42 becomes 42.
TEST(BundleLoadingText, NamesATroopsBundleWithoutItsPrefix) {
  EXPECT_EQ(GetBundleLoadingText("troop_alpha.assetbundle", 0.42f), "Downloading Alpha 42");
}

}  // namespace
}  // namespace vorn
