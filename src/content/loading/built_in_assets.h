// The assets that come with the program. A weak device gets the low variant of those that have one,
// as it does from bundles.
#pragma once

#include "engine/assets/asset_source.h"

namespace vorn {

class BuiltInAssets : public AssetSource {
 public:
  explicit BuiltInAssets(Folder folder) : folder_(std::move(folder)) {}

  std::optional<std::string> Read(std::string_view file) const override;

 private:
  Folder folder_;
};

}  // namespace vorn
