// The resources that come with the program: the folder `resources` beside the program's own.
#pragma once

#include <filesystem>

#include "system/files/folder.h"

namespace vorn {

std::filesystem::path PackagedResourcesPath();

inline Folder PackagedResources() {
  return Folder(PackagedResourcesPath());
}

// For tools and tests: every asset of the demo as the build has made it, also those that the game
// gets in bundles.
inline Folder UnpackedAssets() {
  return Folder(PackagedResourcesPath().parent_path() / "assets");
}

}  // namespace vorn
