#include "content/loading/object_cache.h"

#include "engine/scene/scene.h"

namespace vorn {

Asset* HashedObjectCache::Get(std::string_view id) {
  const auto start = SceneClock().SinceStart();
  const auto found = entries_.find(id);
  Asset* asset = found == entries_.end() ? nullptr : found->second.asset.Get();
  if (asset) {
    ++hitCount_;
    totalEstimatedSaved_ += found->second.costSeconds;
  }
  totalEstimatedCost_ += static_cast<float>((SceneClock().SinceStart() - start).count());
  return asset;
}

void HashedObjectCache::Set(std::string id, Asset* asset, float costSeconds) {
  entries_[std::move(id)] = {asset, costSeconds};
}

}  // namespace vorn
