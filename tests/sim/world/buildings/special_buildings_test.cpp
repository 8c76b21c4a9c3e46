/*
 * Taps buildings that have work waiting and checks when a tap counts. The player and his clock
 * come from the demo classes, and the building stands in a separate TestWorld that is given his
 * profile, so the tests move the player's time and then press the building.
 */
#include "sim/world/buildings/special_buildings.h"

#include <gtest/gtest.h>

#include "model/army/combiners/player_combiners.h"
#include "model/army/troops/demo_army.h"
#include "records/support/text_records.h"
#include "sim/host/home_actions.h"
#include "sim/support/test_world.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;

// Stands in for the home screen and counts the dialogs, so that a refused tap can be told from one
// that opened something.
struct CountingHome : HomeActions {
  void ShowCombinerLabDialog() override { ++dialogs; }
  int dialogs = 0;
};

TEST(EntityCombinerLab, ATapOpensItOnlyWhenThereIsWorkToComplete) {
  DemoPlayer player;
  player.user.PopulateFromTO(FromText<model::PlayerTO>(R"(profile { faction: "lumarch" }
      troopLevels {
        levels { troopId: "lum-vanguard-1" } levels { troopId: "lum-beacon-1" }
        levels { troopId: "lum-mender-1" } levels { troopId: "lum-courier-1" }
      })"),
                             false);
  TestWorld home;
  home.context.user = &player.user;
  home.host.SetHome(std::make_unique<CountingHome>());
  auto& lab = home.AddBuilding("combiner-lab-1", {20, 20}).Add<EntityCombinerLab>();

  // The unlock ends five seconds from now. The first tap comes too early, the second at exactly
  // the end, which is enough.
  player.user.Combiners().StartUnlock("lum-zenith", DateTimeToUnixMs(player.now + 5s));
  EXPECT_FALSE(lab.PressedOnCanvasView());
  player.now += 5s;
  EXPECT_TRUE(lab.PressedOnCanvasView());
  // One dialog after two taps: the refused one opened nothing.
  EXPECT_EQ(static_cast<CountingHome&>(home.host.Home()).dialogs, 1);
}

TEST(EntityBlacksmith, ATapFinishesTheUpgradesOfTheUserAlone) {
  for (const bool isUser : {true, false}) {
    DemoArmy player;
    player.SetTroops({"lum-vanguard-4"});
    player.troops.AutoUnlockSlots();
    ASSERT_TRUE(player.troops.ApplyStartUpgradeTroopStage(0, *Troop("lum-vanguard-4"), player.now));
    player.now += 1h;
    // The building's owner has the same profile and the same finished upgrade in both runs. Only
    // the context's user differs, and without him the tap does nothing.
    if (!isUser) player.context.user = nullptr;

    TestWorld base;
    base.Setup().players[WorldSetup::DEFENDER_IDX].profile = &player.user;
    auto& workshop = base.AddBuilding("workshop-1", {20, 20}).Add<EntityBlacksmith>();
    EXPECT_EQ(workshop.PressedOnCanvasView(), isUser);
  }
}

}  // namespace
}  // namespace vorn
