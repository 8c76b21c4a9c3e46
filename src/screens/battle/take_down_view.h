// Frees what the view of the primary world has loaded, for a screen that has a stage of its own.
// Behind a curtain; the only way on is a travel.
#pragma once

#include "engine/scene/scene.h"

namespace vorn {

FrameRoutine TakeDownWorldView();

}  // namespace vorn
