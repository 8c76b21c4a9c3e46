/*
 * Starts battles and raids the way the screens do and follows the player to the battle, to a
 * refusal or back home. The searches run as routines over many frames, so each test drives the
 * game until a dialog or a scene shows the outcome. Resources are compared at the end where a
 * failed search must cost nothing.
 */
#include "app/support/played_game.h"
#include "config/game_data.h"
#include "records/config/combat.h"
#include "screens/battle/selection/start_battle.h"
#include "screens/together/raids/start_raid.h"
#include "session/session.h"
#include "sim/host/world_presenter.h"
#include "ui/dialogs/root_ui.h"
#include "view/travel/scene_transitions.h"

namespace vorn {
namespace {

TEST(BattleSearch, TellsThatNobodyIsThereAndTakesThePlayerHome) {
  PlayedGame game;
  ASSERT_TRUE(game.RunUntilHome());
  const int32_t stones = User().resources.Get(config::ResourceType::Stones);
  // A zone made up here, with an id the game data needn't know and a price of one stone, so that a
  // wrongful charge would show.
  config::BattleZoneTemplate nowhere;
  nowhere.id = "nowhere";
  nowhere.battleCost.Ensure() = {config::ResourceType::Stones, 1};

  EXPECT_TRUE(StartPvPBattle(nowhere).IsRunning());
  // The first search still runs, so the second call starts nothing and gives a handle that isn't
  // running.
  EXPECT_FALSE(StartPvPBattle(nowhere).IsRunning()) << "a second tap";
  EXPECT_TRUE(game.AwaitDialog().starts_with("There is nobody to attack"));
  game.Tap("Continue");
  ASSERT_TRUE(game.RunUntilHome());
  EXPECT_EQ(User().resources.Get(config::ResourceType::Stones), stones);
}

TEST(BattleSearch, EndsWhenThePlayerCantPay) {
  PlayedGame game;
  ASSERT_TRUE(game.RunUntilHome());
  // Leaves nothing to pay with, so the search stops at the requirement dialog. Dismissing it must
  // end the routine, too, and not leave it waiting.
  User().resources.Set(config::ResourceType::Stones, 0);
  const RoutineHandle search = StartPvPBattle(Data().battleZoneConfig.front());
  game.AwaitDialog();
  EXPECT_EQ(RootUI::Instance().GetCurrentDialog()->ClassName(), "RequirementDialog");
  game.PressKey("Escape");
  game.RunSeconds(1);
  EXPECT_FALSE(search.IsRunning());
  EXPECT_TRUE(Scenes().AtHomeLand());
}

TEST(RaidBase, TellsThatItCantBeScouted) {
  PlayedGame game;
  ASSERT_TRUE(game.RunUntilHome());
  ScoutRaidBase("no-event", "no-base");
  EXPECT_TRUE(game.AwaitDialog().starts_with("This base can't be seen"));
  EXPECT_TRUE(Scenes().AtHomeLand());
}

// The versus screen that opens with the search introduces the opponent, too.
TEST(BattleSearch, HasOneScreenUntilTheBattle) {
  PlayedGame game;
  ASSERT_TRUE(game.RunUntilHome());
  int screens = 0;
  // The subscription has to be kept in a variable for as long as the count matters. The comparison
  // adds 1 for a versus screen and 0 for any other dialog.
  const Subscription opened = RootUI::Instance().dialogOpened.Subscribe(
      [&](const QVBaseDialog& dialog) { screens += dialog.ClassName() == "PreBattleScreen"; });
  StartPvPBattle(Data().battleZoneConfig.front());
  ASSERT_TRUE(
      game.RunUntil([] { return Scenes().AtBattle() && !Scenes().TravellingOrTransitioning(); }));
  EXPECT_EQ(screens, 1);
}

// For those who fight on: the choice of the next battle lies over the last one.
TEST(BattleSelectScreen, GoesOnWhereThePlayerWasAndTakesHimHome) {
  PlayedGame game{{.offline = true, .draws = false}};
  ASSERT_TRUE(game.RunUntilHome());
  StartPvPBattle(Data().battleZoneConfig.front());
  ASSERT_TRUE(
      game.RunUntil([] { return Scenes().AtBattle() && !Scenes().TravellingOrTransitioning(); }));

  Online().Host().Presenter().GoToBattleSelectScreen(/*ofCampaign=*/true);
  const auto isOnTop = [](std::string_view dialog) {
    const QVBaseDialog* top = RootUI::Instance().GetCurrentDialog();
    return top && top->ClassName() == dialog;
  };
  ASSERT_TRUE(game.RunUntil([&] { return isOnTop("CampaignGroupsDialog"); }));
  // Closing the campaign groups uncovers the battle selection; closing that one as well leaves no
  // choice open, and the player travels home.
  RootUI::Instance().CloseCurrentDialog();
  ASSERT_TRUE(game.RunUntil([&] { return isOnTop("BattleSelectDialog"); }));
  RootUI::Instance().CloseCurrentDialog();
  EXPECT_TRUE(game.RunUntilHome());
}

}  // namespace
}  // namespace vorn
