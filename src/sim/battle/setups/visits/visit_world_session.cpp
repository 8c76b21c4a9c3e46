#include "sim/battle/setups/visits/visit_world_session.h"

#include "sim/battle/setups/attacks/battle_view_tasks.h"

namespace vorn {

Routine VisitWorldSession::OnAfterWorldViewLoaded() {
  Presenter().ShowVisitHud(World());
  co_return;
}

Routine VisitWorldSession::OnWorldViewArrival() {
  if (const TileEntity* castle = FindDefendersCastle(World())) {
    Presenter().PlayBaseIntro(*castle, cameraRaisedBy_);
  }
  co_return;
}

}  // namespace vorn
