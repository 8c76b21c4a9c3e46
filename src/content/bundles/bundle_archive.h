// A bundle in memory: the files of a zip archive, which a worker has unpacked. No name from the
// archive ever reaches the disk.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "content/bundles/zip.h"
#include "engine/assets/asset_source.h"

namespace vorn {

class BundleArchive : public AssetSource {
 public:
  // The file that names the bundle's scene templates, one on each line.
  static constexpr std::string_view kScenesFile = "scenes.txt";

  // The asset that an id stands for in that bundle. Both variants of a bundle hold the same ids.
  static std::string LinkName(std::string_view bundleName, std::string_view assetId);

  // The bytes may come from a stranger: whatever Unzip refuses throws.
  explicit BundleArchive(std::string_view zip) : files_(Unzip(zip)) {}

  std::optional<std::string> Read(std::string_view file) const override;
  std::vector<std::string> ScenePaths() const;

 private:
  ZipFiles files_;
};

}  // namespace vorn
