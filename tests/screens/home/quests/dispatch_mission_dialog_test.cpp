#include "screens/home/quests/dispatch_mission_dialog.h"

#include "config/game_data.h"
#include "model/profile/player_info.h"
#include "session/actions/set_switch_action_runner.h"
#include "ui/dialogs/basic_dialog.h"
#include "view/support/world_scene.h"

namespace vorn {
namespace {

TEST(ShowQuest, PointsNoWayOnceADialogHasLedThePlayerElsewhere) {
  WorldScene scene({.moreConfig = R"(quests {
    id: "lead" showActions { [com.tavrin.vorn.config.setSwitchAction] { key_id: "alliancejoined" } }
  })"});
  scene.session->Actions().Register<config::SetSwitchAction>(SetSwitchActionRunner::Run);
  for (const bool leaves : {true, false}) {
    scene.ShowHome();
    BasicDialog::Show("His quests.");
    ShowQuest(*Data().GetQuestById("lead"));
    BasicDialog::Show("It came just then.");
    scene.RunSeconds(1);
    ASSERT_TRUE(scene.ui.HasDialog());
    if (leaves) scene.ShowAttack();
    scene.ui.CloseAllDialogs();
    scene.RunSeconds(1);
    EXPECT_EQ(User().Info().HasSwitch("alliancejoined"), !leaves);
  }
}

}  // namespace
}  // namespace vorn
