#include "screens/battle/experience/post_battle_xp_dialog.h"

#include <gtest/gtest.h>

#include "session/session.h"
#include "sim/host/world_host.h"
#include "sim/host/world_presenter.h"
#include "sim/world/tile_world.h"
#include "ui/curtain/transition.h"
#include "view/support/world_scene.h"
#include "view/travel/scene_transitions.h"

namespace vorn {
namespace {

class CountingPresenter : public WorldPresenter {
 public:
  explicit CountingPresenter(int& left) : left_(left) {}
  void GoToHomeOrLastAttack() override { ++left_; }

 private:
  int& left_;
};

TEST(PostBattleXPDialog, ThePlayerLeavesTheBattleAlsoWithoutAStage) {
  WorldScene scene({.editConfig = [](config::GameConfig& config) {
    config.uiConfig->postBattleTroopView_id.clear();
  }});
  Session& session = Session::Instance();
  session.Keep<SceneTransitions>(session);
  int left = 0;
  session.Online().Host().SetPresenter(std::make_unique<CountingPresenter>(left));

  PostBattleXPDialog::Show(scene.ShowAttack());
  scene.RunFrames();
  EXPECT_TRUE(Transition::Transitioning());
  scene.RunSeconds(3);
  EXPECT_EQ(left, 1);
  EXPECT_FALSE(Transition::Transitioning());
  EXPECT_TRUE(scene.Logged("There is no stage"));
}

}  // namespace
}  // namespace vorn
