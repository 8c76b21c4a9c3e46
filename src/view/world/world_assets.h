// What must be at hand before a world is shown.
#pragma once

#include <string>

#include "content/loading/resource_loader.h"

namespace vorn {

class TileWorld;

// The path of the scene that holds its scenery on this device; empty for none.
std::string SceneryOf(const TileWorld& world);

// Loads the bundles of its entities and of the user's faction. Only its start needs the world.
FrameRoutine PreLoadBundlesTask(const TileWorld& world, ResourceLoader::OnListProgress onProgress);

}  // namespace vorn
