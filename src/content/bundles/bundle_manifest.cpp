#include "content/bundles/bundle_manifest.h"

#include <fmt/format.h>

#include "config/complete_record.h"
#include "content/bundles/bundle_names.h"
#include "foundation/logging/logger.h"
#include "system/files/folder.h"

namespace vorn {

std::string PublishedPath(std::string_view environment, const assetbundlesconfig::Bundle& bundle) {
  return fmt::format("AssetBundles/{}/{}/{}-{}/{}", environment, kBundlePlatformName,
                     bundle.mavelHash, bundle.mavelCRC, bundle.id);
}

AssetBundlesDescription::AssetBundlesDescription(std::span<const Bundle> bundles) {
  for (const Bundle& bundle : bundles) {
    const auto [place, isNew] = placeByName_.emplace(bundle.id, bundles_.size());
    (isNew ? bundles_.emplace_back() : bundles_[place->second]) = bundle;
  }
  for (const Bundle& bundle : bundles_) {
    for (const std::string& asset : bundle.assetGUIDs) namesByAsset_[asset].push_back(bundle.id);
  }
}

AssetBundlesDescription AssetBundlesDescription::LoadBaked(const Folder& packagedResources) {
  try {
    const std::string bytes = packagedResources.ReadRequired(kBakedFile);
    return AssetBundlesDescription(
        CompleteFromBytes<assetbundlesconfig::AssetBundlesConfig>(bytes).bundles_Android);
  } catch (const std::exception& error) {
    Logger::WarnCh(LogChannels::Asset, "Failed to load the baked asset manifest:", error);
    return {};
  }
}

const AssetBundlesDescription::Bundle* AssetBundlesDescription::Find(std::string_view name) const {
  const auto place = placeByName_.find(name);
  return place == placeByName_.end() ? nullptr : &bundles_[place->second];
}

std::span<const std::string> AssetBundlesDescription::GetAssetBundleNames(
    std::string_view assetId) const {
  const auto names = namesByAsset_.find(assetId);
  if (names == namesByAsset_.end()) return {};
  return names->second;
}

void AssetBundlesDescription::LogDifferencesFrom(const AssetBundlesDescription& baked) const {
  int32_t mismatches = 0;
  for (const Bundle& bundle : bundles_) {
    const Bundle* old = baked.Find(bundle.id);
    if (!old) {
      Logger::InfoCh(
          LogChannels::Asset,
          "Bundle warning! Old system doesn't have a reference to this new bundle:", bundle.id);
    } else if (old->mavelHash != bundle.mavelHash) {
      Logger::InfoCh(LogChannels::Asset, ++mismatches, "Bundles don't match:", old->id, "vs",
                     bundle.id, ":", old->mavelHash, "vs", bundle.mavelHash);
    }
  }
}

}  // namespace vorn
