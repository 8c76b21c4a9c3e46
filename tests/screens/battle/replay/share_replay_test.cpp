#include "screens/battle/replay/share_replay.h"

#include <gtest/gtest.h>

#include "model/alliance/alliance.h"
#include "model/profile/user_profile.h"
#include "session/session.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

TEST(ShareReplay, IsPostedOnlyWhenSubmittedAndOnlyOnce) {
  UiScene scene;
  Alliance alliance(Online().Context(), "a1", "Dawn");
  User().JoinAlliance(alliance, nullptr);
  model::BattleResultTO battle;
  battle.battleId = "b1";
  battle.attackerClide = User().clide;
  std::vector<bool> told;
  const auto start = [&] {
    StartShareReplay(battle, [&](bool shared) { told.push_back(shared); });
    scene.RunSeconds(1);
  };

  start();
  scene.Tap("close");
  scene.RunSeconds(1);
  start();
  scene.Tap("submit");  // without a word
  scene.RunSeconds(1);
  start();
  EXPECT_EQ(told, (std::vector{false, true, false}));
  User().SetAllianceMembership(nullptr);
}

}  // namespace
}  // namespace vorn
