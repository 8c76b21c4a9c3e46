// The steps of a script that act on a world. None of them holds up its script: one that takes time
// sets a timer of its own.
#pragma once

#include "records/forward.h"

namespace vorn {

class TileWorld;
class WorldHost;

// False for an action of another kind, which is somebody else's to run. Without a world most of
// them do nothing.
bool RunWorldAction(const config::BaseAction& action, WorldHost& host, TileWorld* world);

}  // namespace vorn
