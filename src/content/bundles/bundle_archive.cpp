/*
 * Answers reads from the unpacked files in memory, and takes the scene paths from one of those
 * files.
 */
#include "content/bundles/bundle_archive.h"

#include <fmt/format.h>

#include <sstream>

#include "content/bundles/resource_link.h"

namespace vorn {

std::string BundleArchive::LinkName(std::string_view bundleName, std::string_view assetId) {
  return fmt::format("{}/{}/{}", kManagedPath, bundleName, assetId);
}

std::optional<std::string> BundleArchive::Read(std::string_view file) const {
  const auto found = files_.find(file);
  if (found == files_.end()) return std::nullopt;
  return found->second;
}

std::vector<std::string> BundleArchive::ScenePaths() const {
  std::vector<std::string> paths;
  // An archive without this file reads as empty text and so gives no paths. The last line needs no
  // line break at its end.
  std::istringstream lines(Read(kScenesFile).value_or(""));
  for (std::string line; std::getline(lines, line);) paths.push_back(line);
  return paths;
}

}  // namespace vorn
