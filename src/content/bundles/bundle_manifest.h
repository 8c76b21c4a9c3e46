// Every bundle that the client may download, and which of them hold an asset.
#pragma once

#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "records/config/bundles.h"

namespace vorn {

class Folder;

// Below the root of a server's content. A bundle that has changed lies at a new address.
std::string PublishedPath(std::string_view environment, const assetbundlesconfig::Bundle& bundle);

class AssetBundlesDescription {
 public:
  using Bundle = assetbundlesconfig::Bundle;

  // Among the packaged resources; it is encoded as an AssetBundlesConfig.
  static constexpr std::string_view kBakedFile = "Android/AssetBundlesDescription";

  AssetBundlesDescription() = default;
  // A name that comes twice keeps its first place and has its last values.
  explicit AssetBundlesDescription(std::span<const Bundle> bundles);
  // The one that came with the program. A missing or damaged one is logged and counts as empty.
  static AssetBundlesDescription LoadBaked(const Folder& packagedResources);

  const std::vector<Bundle>& Bundles() const { return bundles_; }  // in the order of publication
  const Bundle* Find(std::string_view name) const;

  bool IsInAssetBundle(std::string_view assetId) const { return namesByAsset_.contains(assetId); }
  std::span<const std::string> GetAssetBundleNames(std::string_view assetId) const;

  void LogDifferencesFrom(const AssetBundlesDescription& baked) const;

 private:
  std::vector<Bundle> bundles_;
  std::map<std::string, size_t, std::less<>> placeByName_;
  std::map<std::string, std::vector<std::string>, std::less<>> namesByAsset_;
};

}  // namespace vorn
