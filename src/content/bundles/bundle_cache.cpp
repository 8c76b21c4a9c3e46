/*
 * Keeps version, CRC and hash of each bundle in the preferences, and compares them with the
 * manifest's to decide whether the file on disk still counts.
 */
#include "content/bundles/bundle_cache.h"

#include <limits>

#include "system/files/preferences.h"

namespace vorn {
namespace {

struct CacheKeys {
  explicit CacheKeys(const assetbundlesconfig::Bundle& bundle)
      : version(bundle.id + "_VERSION"), crc(bundle.id + "_CRC"), hash(bundle.id + "_HASH") {}

  std::string version, crc, hash;
};

}  // namespace

bool AssetBundleCache::IsCached(const Bundle& bundle, std::string_view url) const {
  const CacheKeys keys(bundle);
  return preferences_.HasKey(keys.version) && preferences_.HasKey(keys.crc) &&
         preferences_.HasKey(keys.hash) &&
         static_cast<uint32_t>(preferences_.GetInt(keys.crc)) == bundle.mavelCRC &&
         preferences_.GetString(keys.hash) == bundle.mavelHash &&
         files.Has(url, preferences_.GetInt(keys.version, -1));
}

int32_t AssetBundleCache::VersionToLoad(const Bundle& bundle, std::string_view url) const {
  const CacheKeys keys(bundle);
  if (!preferences_.HasKey(keys.version)) return kDefaultCachedBundleVersion;
  const int32_t recorded = preferences_.GetInt(keys.version, -1);
  // With 5 recorded, a cached bundle gives 5 and a changed or missing one 6, so the new file gets
  // a name of its own. At the largest value the number stays, as adding one would overflow.
  if (IsCached(bundle, url) || recorded == std::numeric_limits<int32_t>::max()) return recorded;
  return recorded + 1;
}

void AssetBundleCache::Record(const Bundle& bundle, int32_t version) {
  const CacheKeys keys(bundle);
  preferences_.SetInt(keys.version, version);
  // Stored as a signed number: a CRC of 0xFFFFFFFF becomes -1, and IsCached casts it back before
  // it compares.
  preferences_.SetInt(keys.crc, static_cast<int32_t>(bundle.mavelCRC));
  preferences_.SetString(keys.hash, bundle.mavelHash);
  preferences_.Save();
}

}  // namespace vorn
