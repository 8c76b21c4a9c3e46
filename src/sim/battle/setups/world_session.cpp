#include "sim/battle/setups/world_session.h"

#include "sim/host/world_host.h"
#include "sim/host/world_presenter.h"
#include "sim/world/tile_world.h"

namespace vorn {

TickRoutine WorldSession::OnBeforeWorldViewLoaded() {
  co_return;
}

TickRoutine WorldSession::OnAfterWorldViewLoaded() {
  co_return;
}

TickRoutine WorldSession::OnWorldViewArrival() {
  co_return;
}

TickRoutine WorldSession::OnWorldViewDeparture() {
  co_return;
}

void WorldSession::ShowPostBattleScreen() {
  Presenter().ShowPostBattleScreen(World());
}

void WorldSession::OnEndOfSession() {
  Presenter().GoToHomeOrLastAttack();
}

// By value: the exit may end the world, and with it the setup that it came from.
void WorldSession::LeaveBy(std::function<void()> exit) {
  if (exit) {
    exit();
  } else {
    WorldSession::OnEndOfSession();
  }
}

WorldPresenter& WorldSession::Presenter() const {
  return World().Host().Presenter();
}

}  // namespace vorn
