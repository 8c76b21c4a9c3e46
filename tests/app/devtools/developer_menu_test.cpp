/*
 * Presses the entries of the developer console's menu one after another, once from the home base
 * and once from inside a battle. The entries are first gathered as paths by walking the menu's
 * tree, and each path is then activated through the same menu. Between two presses the game has to
 * get back to a state that the next one can start from: a running battle, home without a dialog,
 * or a newly started program.
 */
#include <gtest/gtest.h>

#include <functional>

#include "app/support/played_game.h"
#include "config/game_data.h"
#include "devtools/console/kz_console.h"
#include "session/session.h"
#include "sim/battle/setups/attacks/campaign_world_setup.h"
#include "sim/world/tile_world.h"
#include "ui/dialogs/root_ui.h"
#include "view/travel/scene_transitions.h"

namespace vorn {
namespace {

// A child that can be activated gives a path, and one that can't is walked as a folder, so
// CrashApp in the folder crash becomes "crash/CrashApp".
void CollectPaths(const MenuItem& folder, const std::string& above,
                  std::vector<std::string>& paths) {
  for (const auto& child : folder.children) {
    const std::string path = above + child->name;
    child->activate ? paths.push_back(path) : CollectPaths(*child, path + "/", paths);
  }
}

std::vector<std::string> AllEntries() {
  std::vector<std::string> paths;
  // The walk starts at the current folder, so the menu has to stand at its root or the paths would
  // lack their beginning.
  KzConsole::Find()->Menu().PopToRoot();
  CollectPaths(KzConsole::Find()->Menu().Current(), "", paths);
  return paths;
}

bool IsInBattle() {
  return PrimaryWorld() && PrimaryWorld()->BattleDirector() &&
         !Scenes().TravellingOrTransitioning();
}

bool GoToBattle(PlayedGame& game) {
  Scenes().GoToWorldSetup(std::make_unique<CampaignWorldSetup>(
      Online().Host(), *Data().GetCampaignLevelById("lone-watch")));
  return game.RunUntil(IsInBattle);
}

// Whatever it does, the game can be started again.
void PressEachEntry(bool inBattle) {
  PlayedGame game({.console = true, .draws = false});
  ASSERT_TRUE(game.RunUntilHome());
  const std::vector<std::string> entries = AllEntries();
  // An empty or halved list would otherwise let the loop pass without pressing much.
  EXPECT_GT(entries.size(), 120u);
  for (const std::string& entry : entries) {
    if (entry == "crash/CrashApp") continue;
    if (entry.starts_with("features/")) continue;  // what one switches off others need
    SCOPED_TRACE(entry);
    if (inBattle && !IsInBattle()) ASSERT_TRUE(GoToBattle(game));
    const auto press = [&] { return KzConsole::Find()->Menu().Activate(entry); };
    if (entry == "crash/Out of Range") {
      EXPECT_THROW(press(), std::out_of_range);
      continue;
    }
    EXPECT_TRUE(press());
    game.RunFrames(10);
    if (inBattle && IsInBattle()) {
      RootUI::Instance().CloseAllDialogs();
      continue;
    }
    // An incident, a restart, a travel or a dialog may follow.
    const bool isHome = game.RunUntil([&] {
      if (!game.Program().IsAtHome()) return false;
      if (RootUI::Instance().HasDialog()) RootUI::Instance().CloseAllDialogs();
      return !RootUI::Instance().HasDialog();
    });
    // A new program is the last resort; devLogin is cleared before it starts, so that its login
    // runs without that setting.
    if (!isHome) {
      game.Program().settings.devLogin.Set(false);
      game.StartProgram();
      ASSERT_TRUE(game.RunUntilHome());
    }
  }
  game.log.TakeProblems();  // those that the entries are there to log
}

TEST(DeveloperMenu, EachEntryCanBePressed) {
  PressEachEntry(/*inBattle=*/false);
}

TEST(DeveloperMenu, EachEntryCanBePressedInABattle) {
  PressEachEntry(/*inBattle=*/true);
}

}  // namespace
}  // namespace vorn
