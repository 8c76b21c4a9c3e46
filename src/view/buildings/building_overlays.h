// The scene's service through which the views of buildings ask the screens for the widgets that
// float over them: Service<BuildingOverlays>(). What was asked for with true ends with a false, at
// the latest when the building's view is released.
#pragma once

#include "foundation/collections/event.h"

namespace vorn {

class TileEntity;

struct BuildingOverlays {
  Event<TileEntity&, bool> underConstruction;  // the progress of its work
  Event<TileEntity&, bool> immovable;          // it is selected in edit mode, and has to stay
  Event<TileEntity&> repairing;                // once, as it begins to repair itself at home
};

}  // namespace vorn
