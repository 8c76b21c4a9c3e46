// One bundle of the manifest: whether it is cached, on its way or loaded, and its download. A
// loaded bundle is mounted, so Service<Assets>() finds its files by their usual names.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "foundation/collections/event.h"
#include "records/config/bundles.h"
#include "system/routines/routine_scheduler.h"

namespace vorn {

class AssetSource;
class BundleArchive;
struct BundleFetch;
class BundleLoader;

class AssetBundleStatus {
 public:
  static constexpr int32_t kLoadAttempts = 3;

  AssetBundleStatus(BundleLoader& loader, assetbundlesconfig::Bundle description);

  const assetbundlesconfig::Bundle& Description() const { return description_; }
  const std::string& Name() const { return description_.id; }
  std::string GetAssetBundleUrl() const;

  bool IsCached() const;
  bool IsMatchingLod() const;
  bool IsLoading() const { return download_.IsRunning(); }
  bool IsPreload() const { return isPreload_; }  // the download only fills the cache
  bool IsLoaded() const { return mounted_ != nullptr; }
  // The names of its scene templates, while it is loaded.
  const std::vector<std::string>& ScenePaths() const { return scenePaths_; }

  // Starts the download unless one runs, and ends with it. The download is the status's own: it
  // goes on when a waiter is stopped.
  FrameRoutine LoadOrWaitLoad(bool preload);
  void StopLoading() { download_.Stop(); }
  // Destroys every asset that came from it.
  void Unload();

  bool dontUnload = false;

  Event<> loaded;                   // a download has succeeded
  Event<float> progress;            // 0 to 1, each frame of a download
  Event<const std::string&> error;  // for each failed attempt

 private:
  FrameRoutine Load();
  FrameRoutine Attempt(std::string url, std::optional<std::string>& failure);
  FrameRoutine Fetch(BundleFetch fetch, std::unique_ptr<BundleArchive>& archive,
                     std::optional<std::string>& failure);
  void Mount(std::unique_ptr<BundleArchive> archive);

  BundleLoader& loader_;
  const assetbundlesconfig::Bundle description_;
  bool isPreload_ = false;
  std::string begun_;  // what a download that was broken off has brought
  const AssetSource* mounted_ = nullptr;
  std::vector<std::string> scenePaths_;
  RoutineHandle download_;
  RoutineOwner routines_;
};

}  // namespace vorn
