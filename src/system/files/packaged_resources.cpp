/*
 * Follows the link to the running program: /opt/game/bin/game gives /opt/game/resources.
 */
#include "system/files/packaged_resources.h"

namespace vorn {

std::filesystem::path PackagedResourcesPath() {
  return std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path() / "resources";
}

}  // namespace vorn
