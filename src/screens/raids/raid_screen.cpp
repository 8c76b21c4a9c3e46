/*
 * Opens the alliance's war dialog one frame after it is asked for, and takes the player home when
 * it closes.
 */
#include "screens/raids/raid_screen.h"

#include "model/contests/user_contests.h"
#include "screens/contests/contest_dialogs.h"
#include "session/session.h"
#include "view/travel/scene_transitions.h"

namespace vorn {
namespace {

// Unless he has set out for his next battle.
void GoHomeFromScreen() {
  if (Session::HasProfile() && !Scenes().TravellingOrTransitioning()) Scenes().GoToHomeWorld();
}

FrameRoutine ShowWarScreen() {
  co_await NextFrame();
  // Without an alliance, or if no dialog comes up, this is null and the player goes home at once.
  QVBaseDialog* screen = User().InAlliance()
                             ? ShowMainDialog(User().Contests().Get(config::ContestType::War))
                             : nullptr;
  if (screen) {
    screen->closed.Add(Session::Instance(), GoHomeFromScreen);
  } else {
    Scenes().GoToHomeWorld();
  }
}

}  // namespace

void ShowRaidScreenAfterBattle() {
  Scenes().Start(ShowWarScreen());
}

}  // namespace vorn
