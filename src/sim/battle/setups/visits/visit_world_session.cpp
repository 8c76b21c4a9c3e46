/*
 * Shows the visit display once the view has loaded, then plays the intro over the defender's
 * castle on arrival, if there is one.
 */
#include "sim/battle/setups/visits/visit_world_session.h"

#include "sim/battle/setups/attacks/battle_view_tasks.h"

namespace vorn {

TickRoutine VisitWorldSession::OnAfterWorldViewLoaded() {
  Presenter().ShowVisitHud(World());
  co_return;
}

TickRoutine VisitWorldSession::OnWorldViewArrival() {
  if (const TileEntity* castle = FindDefendersCastle(World())) {
    Presenter().PlayBaseIntro(*castle, /*offset=*/{}, cameraRaisedBy_);
  }
  co_return;
}

}  // namespace vorn
