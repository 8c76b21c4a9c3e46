// The scene's service that knows the bundles, downloads them and loads assets from them:
//
//   co_await Service<BundleLoader>().LoadBundles({"war.assetbundle"}, onProgress, onError);
//
// Until start-up has called Connect, and where the app config switches bundles off, no asset is in
// a bundle and every load of a list ends at once. Main thread only.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "content/bundles/bundle_manifest.h"
#include "content/bundles/bundle_names.h"
#include "content/bundles/bundle_status.h"
#include "content/bundles/resource_link.h"
#include "model/context/analytics.h"
#include "records/box.h"
#include "records/forward.h"

namespace vorn {

class AssetBundleCache;
class ClientProcess;
class UserProfile;

inline constexpr int32_t kBundleFailed = 31;  // in the log

// What the bundles ask of the session, which comes and goes.
struct BundlePorts {
  using Actions = std::vector<veskel::Box<config::BaseAction>>;

  std::function<const UserProfile*()> profile = [] { return nullptr; };
  std::function<void(const std::string& event, const AnalyticsParameters&)> trackEvent =
      [](const std::string&, const AnalyticsParameters&) {};

  // For the art of the speakers: the lines of a dialogue, and of every story that could be told.
  std::function<Actions(const config::DialogScript&)> parseDialogue;
  std::function<Actions(const config::TroopStoryAction&)> actionsForTroopStory;
};

class BundleLoader {
 public:
  using Names = std::vector<std::string>;
  using States = std::vector<std::shared_ptr<AssetBundleStatus>>;
  // Any of these may be empty. Errors are then logged.
  using OnProgress = std::function<void(float)>;
  using OnListProgress = std::function<void(float total, float bundle, const std::string& name)>;
  using OnError = std::function<void(const std::string&)>;

  BundleLoader();
  ~BundleLoader();

  // ---- Start-up and login ----
  void Connect(ClientProcess& process);  // which outlives the scene
  BundlePorts ports;
  bool isStreamingDisabled = false;  // by a developer

  bool UseAssetBundles() const;
  // The manifest then comes from the server's config, and there is none until the sync is applied.
  bool IsStreamingAssetsAllowed() const;
  void BeginLogin();                           // forgets a streamed manifest and its states
  void SyncApplied() { syncApplied_ = true; }  // or at least its bundle list

  // Makes a status for each bundle of the manifest, unless they are there, and checks the disk.
  void InitializeBundleStates();
  void ResetLoadedBundles();  // drops the states; what is loaded stays so
  void StopLoaderRoutine();   // ends every download; who waits for one is told that it didn't come

  // ---- Assets ----
  const AssetBundlesDescription* BundlesDescription();  // the manifest in force, if any
  bool IsInAssetBundle(std::string_view assetId);
  Names GetAssetBundleNames(std::string_view assetId);
  // Of the asset's bundles a loaded one, else the one for this device; empty if there is none.
  std::string GetBestMatchAssetBundleName(std::string_view assetId);
  AssetBundleStatus* GetLoadedAssetBundleStatus(std::string_view assetId);

  // ---- Bundles. A pointer to a status is good until the frame's end: keep the name. For one with
  // variants, its name without them means the device's ----
  AssetBundleStatus* GetBundleStatus(std::string_view bundleName) const;
  bool HaveBundleNamed(std::string_view bundleName) const { return GetBundleStatus(bundleName); }
  AssetBundleStatus* GetBestMatchBundleStatus(std::span<const std::string> bundleNames) const;
  static std::string GetLodCorrectBundleName(std::string_view bundleName);

  Names GetPreloadBundleNames() const;
  Names GetConsistencyCheckBundleNames() const;
  bool AreRequiredStartupBundlesCached() const;

  States GetBundleStates(const Names& bundleNames) const;     // an unknown name is logged
  States AddBundleDependencies(const States& states) const;   // the direct ones, in front
  static int64_t CalculateTotalSize(const States& states);    // [bytes]
  int64_t GetSizeToDownload(const Names& bundleNames) const;  // [bytes] with their dependencies

  // ---- Loading. Await these, or start them on an owner of yours; stopping one is harmless ----
  // With their dependencies, one after another. A preload only fills the cache. `onError` hears of
  // each failed attempt, also when the next one succeeds.
  FrameRoutine LoadBundles(Names bundleNames, OnListProgress onProgress = {}, OnError onError = {},
                           bool preload = false);
  FrameRoutine LoadBundle(std::string bundleName, OnProgress onProgress = {}, OnError onError = {},
                          bool preload = false);
  FrameRoutine LoadAutoDownloadBundles(OnProgress onProgress = {}, OnError onError = {});

  // When it ends it has called `onLoad`, or else `onError` at least once.
  FrameRoutine LoadAsync(std::string assetId, std::function<void(ResourceLink&)> onLoad,
                         OnProgress onProgress = {}, OnError onError = {});
  // From a bundle that is loaded; otherwise an error is logged and the answer is null.
  ResourceLink* LoadImmediate(std::string_view assetId);

  // ---- Unloading, except where a status says dontUnload ----
  void UnloadAllBundles();  // also those whose states were dropped
  // Those from which single assets were loaded. Nobody needs it yet.
  void UnloadImmediateBundles();

  // ---- Errors ----
  static void LogBundleError(const std::string& message);
  void LogFatalBundleError(std::string message);  // an incident

 private:
  friend AssetBundleStatus;

  std::shared_ptr<AssetBundleStatus> FindState(std::string_view bundleName) const;
  std::shared_ptr<AssetBundleStatus> TakeOrMakeStatus(const assetbundlesconfig::Bundle& bundle);

  int64_t FreeDiskBytes() const;
  bool HasRoomFor(const Names& bundleNames) const;
  void CheckForDiskSpace(const Names& bundleNames);  // makes room, or it is an incident
  void DeleteOutdatedFiles();
  FrameRoutine Await(std::shared_ptr<AssetBundleStatus> status, OnProgress onProgress,
                     OnError onError, bool preload);
  ResourceLink& LoadLink(const std::shared_ptr<AssetBundleStatus>& status,
                         std::string_view assetId);
  void UnloadDropped(std::string_view bundleName);

  ClientProcess* process_ = nullptr;
  std::unique_ptr<AssetBundleCache> cache_;

  std::optional<AssetBundlesDescription> description_;
  bool hasLoadedManifestFromConfig_ = false;
  bool syncApplied_ = false;

  std::optional<States> states_;  // in the manifest's order
  bool statesAreStreamed_ = false;
  std::map<std::string, std::shared_ptr<AssetBundleStatus>, std::less<>> statesByName_;
  States dropped_;  // by a reset, while they were loaded or loading
  States loadedAssetBundles_;
};

}  // namespace vorn
