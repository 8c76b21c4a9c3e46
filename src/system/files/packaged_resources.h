// The resources that come with the program: the folder `resources` beside the program's own.
#pragma once

#include <filesystem>

#include "system/files/folder.h"

namespace vorn {

std::filesystem::path PackagedResourcesPath();

inline Folder PackagedResources() {
  return Folder(PackagedResourcesPath());
}

}  // namespace vorn
