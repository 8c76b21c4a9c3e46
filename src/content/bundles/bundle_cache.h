// What the preferences remember of each downloaded bundle, and so whether it counts as cached.
#pragma once

#include <cstdint>
#include <string_view>

#include "content/bundles/bundle_files.h"
#include "records/config/bundles.h"

namespace vorn {

class Preferences;

class AssetBundleCache {
 public:
  using Bundle = assetbundlesconfig::Bundle;

  static constexpr int32_t kDefaultCachedBundleVersion = 2;

  AssetBundleCache(Preferences& preferences, BundleFiles bundleFiles)
      : files(std::move(bundleFiles)), preferences_(preferences) {}

  // It was recorded with this CRC and hash, and its file is still there.
  bool IsCached(const Bundle& bundle, std::string_view url) const;
  // That of the cached file, else the next one.
  int32_t VersionToLoad(const Bundle& bundle, std::string_view url) const;
  void Record(const Bundle& bundle, int32_t version);

  BundleFiles files;

 private:
  Preferences& preferences_;
};

}  // namespace vorn
