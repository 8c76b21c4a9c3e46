#include "screens/together/wars/raid_screen.h"

#include "content/loading/resource_loader.h"
#include "engine/templates/object_template.h"
#include "model/contests/user_contests.h"
#include "model/contests/war_stages.h"
#include "screens/together/contests/contest_dialogs.h"
#include "session/session.h"
#include "view/travel/scene_transitions.h"

namespace vorn {
namespace {

// Once there is nothing more to show over that field, unless he has set out for his next battle.
FrameRoutine GoHomeFrom(const TileWorld* field) {
  while (Scenes().TravellingOrTransitioning() || RootUI::Instance().HasDialog()) {
    co_await NextFrame();
  }
  if (PrimaryWorld() == field) Scenes().GoToHomeWorld();
}

FrameRoutine ShowWarScreen() {
  // One frame reads it, the next makes it.
  Service<ResourceLoader>().Load<ObjectTemplate>(User().Contests().War().GetUiPanelAsset());
  co_await NextFrame();
  QVBaseDialog* screen = User().InAlliance()
                             ? ShowMainDialog(User().Contests().Get(config::ContestType::War))
                             : nullptr;
  if (screen) {
    screen->closed.Add(Session::Instance(), [field = PrimaryWorld()] {
      if (Session::HasProfile()) Scenes().Start(GoHomeFrom(field));
    });
  } else {
    Scenes().GoToHomeWorld();
  }
}

}  // namespace

void ShowWarAfterBattle() {
  Scenes().Start(ShowWarScreen());
}

}  // namespace vorn
