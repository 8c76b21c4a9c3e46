// For tools and tests: all assets of the demo without bundles, and a resource link for each id of
// the game config, so that everything loads at once.
#pragma once

#include "engine/assets/asset_source.h"
#include "system/files/packaged_resources.h"

namespace vorn {

class UnpackedAssetSource : public AssetSource {
 public:
  std::optional<std::string> Read(std::string_view file) const override;

 private:
  std::string LinkTo(const std::string& name, bool low) const;

  Folder folder_ = UnpackedAssets();
};

}  // namespace vorn
