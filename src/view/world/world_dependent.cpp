/*
 * Looks the current view up on demand and keeps it, asking again while the handle is empty.
 */
#include "view/world/world_dependent.h"

#include "session/session.h"
#include "view/world/world_view.h"

namespace vorn {

WorldView* WorldDependent::View() const {
  if (!view_) view_ = WorldView::Current();
  return view_;
}

TileWorld* WorldDependent::World() {
  return PrimaryWorld();
}

}  // namespace vorn
