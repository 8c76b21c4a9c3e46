// How BundleLoader loads bundles, and assets from them.

#include <fmt/format.h>

#include "config/settings/device_settings.h"
#include "content/bundles/auto_download.h"
#include "content/bundles/bundle_archive.h"
#include "content/bundles/bundle_loader.h"
#include "content/loading/resource_loader.h"
#include "engine/assets/assets.h"
#include "engine/scene/scene.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "net/client_process.h"

namespace vorn {

FrameRoutine BundleLoader::LoadBundles(Names bundleNames, OnListProgress onProgress,
                                       OnError onError, bool preload) {
  if (!UseAssetBundles()) co_return;
  const States states = AddBundleDependencies(GetBundleStates(bundleNames));
  const auto totalSize = static_cast<float>(CalculateTotalSize(states));
  float done = 0;
  for (const auto& status : states) {
    const float share = totalSize > 0 ? static_cast<float>(CalculateTotalSize({status})) / totalSize
                                      : 1 / static_cast<float>(states.size());
    const OnProgress onBundleProgress = [&](float fraction) {
      if (onProgress) onProgress(done + share * fraction, fraction, status->Name());
    };
    co_await LoadBundle(status->Name(), onBundleProgress, onError, preload);
    done += share;
  }
}

FrameRoutine BundleLoader::LoadBundle(std::string bundleName, OnProgress onProgress,
                                      OnError onError, bool preload) {
  if (bundleName.empty()) co_return;
  if (!onError) onError = LogBundleError;
  const auto status = FindState(bundleName);
  if (!status) {
    onError("No such bundle: " + bundleName);
    co_return;
  }
  if (preload && !HasRoomFor({bundleName})) {  // it can wait until somebody needs it
    onError("No room on the disk to preload " + bundleName);
    co_return;
  }
  CheckForDiskSpace({bundleName});
  co_await Await(status, onProgress, onError, preload);
  if (!status->IsLoaded() && !(preload && status->IsCached())) {
    onError("LoadBundle Bundle " + bundleName + " not downloaded");
  }
}

FrameRoutine BundleLoader::Await(std::shared_ptr<AssetBundleStatus> status, OnProgress onProgress,
                                 OnError onError, bool preload) {
  const Subscription progress =
      onProgress ? status->progress.Subscribe(onProgress) : Subscription();
  const Subscription error = status->error.Subscribe(onError);
  co_await status->LoadOrWaitLoad(preload);
}

FrameRoutine BundleLoader::LoadAutoDownloadBundles(OnProgress onProgress, OnError onError) {
  if (!UseAssetBundles() || !process_->settings.backgroundPreloadBundles.Get()) co_return;
  const OnListProgress onListProgress = [&](float total, float, const std::string&) {
    if (onProgress) onProgress(total);
  };
  co_await LoadBundles(AutoDownloadBundleNames(*this, ports.profile()), onListProgress, onError,
                       /*preload=*/true);
}

FrameRoutine BundleLoader::LoadAsync(std::string assetId, std::function<void(ResourceLink&)> onLoad,
                                     OnProgress onProgress, OnError onError) {
  if (!onError) onError = LogBundleError;
  const Names candidates = GetAssetBundleNames(assetId);
  const AssetBundleStatus* best = GetBestMatchBundleStatus(candidates);
  if (!best) {
    onError("No such bundle for " + assetId +
            (candidates.empty() ? " NO CANDIDATES"
                                : fmt::format(" candidates: {}", fmt::join(candidates, ","))));
    co_return;
  }

  // A template can't be read without what it refers to.
  const auto status = FindState(best->Name());
  const States needed = AddBundleDependencies({status});
  for (const auto& bundle : needed) {
    const OnProgress onOwnProgress = bundle == status ? onProgress : nullptr;
    co_await Await(bundle, onOwnProgress, onError, /*preload=*/false);
    if (bundle->IsLoaded()) continue;
    onError("LoadAsync Bundle " + bundle->Name() + " not downloaded");
    co_return;
  }

  ResourceLink* link = nullptr;
  try {
    link = &LoadLink(status, assetId);
  } catch (const AssetError& error) {
    onError(fmt::format("Error loading asset {} from bundle: {}: {}", assetId, status->Name(),
                        error.what()));
  }
  if (link) onLoad(*link);
}

ResourceLink& BundleLoader::LoadLink(const std::shared_ptr<AssetBundleStatus>& status,
                                     std::string_view assetId) {
  if (!Contains(loadedAssetBundles_, status)) loadedAssetBundles_.push_back(status);
  return Service<Assets>().Load<ResourceLink>(BundleArchive::LinkName(status->Name(), assetId));
}

ResourceLink* BundleLoader::LoadImmediate(std::string_view assetId) {
  const AssetBundleStatus* status = GetLoadedAssetBundleStatus(assetId);
  const std::string candidates = fmt::to_string(fmt::join(GetAssetBundleNames(assetId), ","));
  std::string details;
  std::string reason = "- no bundles loaded: " + candidates;
  if (status) {
    try {
      return &LoadLink(FindState(status->Name()), assetId);
    } catch (const AssetError& error) {
      reason = fmt::format("from bundle: {}: {}", status->Name(), error.what());
      details = "bundleName=" + status->Name() + " ";
    }
  }
  const std::string path = ResourceLoader::TryGetResPath(assetId);
  details += fmt::format("bundleNames=[{}] assetId={} assetPath={}", candidates, assetId, path);
  Logger::ErrorCh(LogChannels::Asset, kBundleFailed,
                  fmt::format("Error loading asset {} {} {}", assetId, path, reason), details);
  return nullptr;
}

}  // namespace vorn
