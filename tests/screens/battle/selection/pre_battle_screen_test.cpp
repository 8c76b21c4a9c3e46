#include "screens/battle/selection/pre_battle_screen.h"

#include <gtest/gtest.h>

#include "screens/shared/portraits/connect_portraits.h"
#include "sim/battle/setups/attacks/battle_world_setup.h"
#include "sim/battle/setups/attacks/debug_battle_setup.h"
#include "sim/world/tile_world.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

TEST(PreBattleScreen, IsFilledOnceTheOpponentIsFoundAndHurriesAfterATap) {
  UiScene scene({}, ConnectPortraits);
  const auto shows = [&](const char* name) { return scene.Object(name).IsActiveInHierarchy(); };
  const Handle<PreBattleScreen> screen = PreBattleScreen::Show(nullptr);
  scene.RunSeconds(3);
  ASSERT_TRUE(screen);
  EXPECT_TRUE(shows("search"));
  EXPECT_FALSE(shows("opponent"));

  TileWorld world(CreateDebugBattleSetup<BattleWorldSetup>(Online().Host(), User(), "ridge-camp"));
  EXPECT_EQ(PreBattleScreen::Show(&world), screen);
  scene.RunFrames(2);
  EXPECT_FALSE(shows("search"));
  EXPECT_TRUE(shows("opponent"));
  EXPECT_FALSE(screen->Finished());

  scene.hand.Press();
  scene.RunFrames(2);
  EXPECT_TRUE(screen->Skipped());
  EXPECT_TRUE(screen->Finished());

  screen->FadeOut();
  EXPECT_FALSE(PreBattleScreen::Find());
  scene.RunSeconds(1.5f);
  EXPECT_FALSE(screen);
}

}  // namespace
}  // namespace vorn
