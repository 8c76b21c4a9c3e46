// For a developer's own scene: <OfflineLogin battleSelf="true"/> ends the session and begins mocked
// play there, at home or in an attack on the player's own base.

#include "app/app.h"
#include "app/connect_session.h"
#include "app/start/start_playing.h"
#include "config/settings/device_settings.h"
#include "engine/templates/settings.h"
#include "session/session.h"
#include "sim/battle/setups/attacks/battle_world_setup.h"
#include "sim/battle/setups/attacks/debug_battle_setup.h"
#include "ui/dialogs/root_ui.h"
#include "view/travel/scene_transitions.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

// The session's, for the scene of this component ends with the first travel.
FrameRoutine BattleSelf(OnlineState& online, RoutineHandle arrival) {
  co_await arrival;
  auto setup = CreateDebugBattleSetup<BattleWorldSetup>(online.Host(), online.User(),
                                                        online.Settings().savedVillageName.Get());
  setup->PopulateRewardsForBattleZone();
  setup->battleIntro = false;
  Scenes().GoToWorldSetup(std::move(setup));
}

class OfflineLogin : public Component {
 public:
  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Add("battleSelf", battleSelf_);
  }

 private:
  void OnFirstFrame() override { Start(Run()); }

  FrameRoutine Run() {
    // What shows the session goes first.
    if (Session* session = Session::Find()) session->Stop();
    WorldView::DestroyCurrent();
    RootUI::RemoveElements();
    co_await NextFrame();
    if (Session* session = Session::Find()) session->Destroy();
    co_await NextFrame();
    Service<App>().EnsureInit();
    Session& session = BeginConnectedSession();
    RoutineHandle arrival = StartPlayingMocked(session);
    if (battleSelf_) session.Online().routines.Start(BattleSelf(session.Online(), arrival));
  }

  bool battleSelf_ = false;
};
REGISTER_COMPONENT(OfflineLogin);

}  // namespace
}  // namespace vorn
