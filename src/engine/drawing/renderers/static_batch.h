// Scenery of many small models as a few large ones.
#pragma once

#include "engine/scene/scene_object.h"

namespace vorn {

// Merges the visible models on and below `root` that say static="true" into new children of it: one
// for those that are drawn alike and stand near one another, so that what is out of view is still
// culled. The old ones are disabled, and moving or hiding their objects shows no more.
void BatchStaticModels(SceneObject& root);

}  // namespace vorn
