/*
 * Keeps a status for each bundle of the manifest and tells by them which bundle holds an asset,
 * what must be downloaded and whether the disk has room. Connect has to come first, since it sets
 * the process and the cache. BundlesDescription then chooses between the packaged and the streamed
 * manifest, and InitializeBundleStates makes the statuses from it. When the manifest changes,
 * statuses that are loaded or loading wait in dropped_, from where the next manifest may take them
 * back. The list states_ and the map statesByName_ must be filled and cleared together.
 */
#include "content/bundles/bundle_loader.h"

#include <fmt/format.h>

#include <algorithm>

#include "config/access/config.h"
#include "config/environment/app_config.h"
#include "content/bundles/bundle_cache.h"
#include "content/device/vorn_device.h"
#include "engine/assets/assets.h"
#include "engine/scene/scene.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "foundation/text/lang.h"
#include "net/client_process.h"
#include "records/record.h"
#include "system/device/device_info.h"
#include "system/machine.h"

namespace vorn {
namespace {

constexpr int32_t kBundleWarning = 26;
constexpr int32_t kNotEnoughSpace = 82;

// [bytes] Whatever a manifest says, sums of these stay in range.
int64_t SizeOf(const AssetBundleStatus& status) {
  // A negative size counts as 0 and a huge one as 2^44. Even 100,000 of those, doubled as in
  // HasRoomFor, stay below 2^63.
  return std::clamp<int64_t>(status.Description().bundleSize, 0, int64_t{1} << 44);
}

}  // namespace

// The assets come first, so that they end after their bundles' statuses.
BundleLoader::BundleLoader() {
  Service<Assets>();
}

BundleLoader::~BundleLoader() {
  StopLoaderRoutine();
}

// ---- Start-up and login ----

void BundleLoader::Connect(ClientProcess& process) {
  process_ = &process;
  cache_ = std::make_unique<AssetBundleCache>(
      process.machine.preferences,
      BundleFiles(process.machine.persistentData.Below(BundleFiles::kFolder)));
  // This has to run before the loader starts a download, because a file still being written would
  // be deleted as well.
  cache_->files.DeleteUnfinished();
}

bool BundleLoader::UseAssetBundles() const {
  return process_ && process_->app.assetBundles;
}

bool BundleLoader::IsStreamingAssetsAllowed() const {
  return process_ && !isStreamingDisabled &&
         Config::IsFeatureEnabled(ClientFeatureType::StreamingAssetBundles);
}

void BundleLoader::BeginLogin() {
  // Only a streamed manifest is forgotten. The packaged one doesn't depend on the login, so it and
  // its states stay.
  if (hasLoadedManifestFromConfig_) {
    ResetLoadedBundles();
    description_.reset();
  }
  hasLoadedManifestFromConfig_ = syncApplied_ = false;
}

const AssetBundlesDescription* BundleLoader::BundlesDescription() {
  if (!process_) return nullptr;
  const Folder& packaged = process_->machine.packagedResources;
  if (!IsStreamingAssetsAllowed()) {
    if (!description_) description_ = AssetBundlesDescription::LoadBaked(packaged);
  } else if (!hasLoadedManifestFromConfig_) {
    // Until SyncApplied has been called there is no manifest, and InitializeBundleStates does
    // nothing.
    if (!syncApplied_) return nullptr;
    // Replaces a packaged manifest that was read earlier. The flag set below keeps this from being
    // done again before the next login.
    description_.emplace(Config::AssetBundlesConfig().bundles_Android);
    description_->LogDifferencesFrom(AssetBundlesDescription::LoadBaked(packaged));
    hasLoadedManifestFromConfig_ = true;
  }
  // Never empty here: the flag is set only after the manifest is, and BeginLogin clears both
  // together.
  return &*description_;
}

void BundleLoader::InitializeBundleStates() {
  const AssetBundlesDescription* manifest = UseAssetBundles() ? BundlesDescription() : nullptr;
  if (!manifest) return;
  // States made from the packaged manifest don't fit the streamed one, or the reverse, so they are
  // dropped and made anew. If the source is the same, the next line leaves them alone.
  if (statesAreStreamed_ != hasLoadedManifestFromConfig_) ResetLoadedBundles();
  if (states_) return;
  states_.emplace();
  statesAreStreamed_ = hasLoadedManifestFromConfig_;
  for (const auto& bundle : manifest->Bundles()) {
    if (bundle.id.empty()) continue;
    // The same status goes into the list and the map. If an id came twice, the list would hold
    // both and the name would find the later one.
    statesByName_[bundle.id] = states_->emplace_back(TakeOrMakeStatus(bundle));
  }
  // What is still in dropped_ was not taken over, so its download would bring a bundle that the
  // manifest no longer describes in this form.
  for (const auto& outdated : dropped_) outdated->StopLoading();
  CheckForDiskSpace(GetPreloadBundleNames());  // most others he may never need
}

// A bundle that is the same in the new manifest need not be loaded a second time.
std::shared_ptr<AssetBundleStatus> BundleLoader::TakeOrMakeStatus(
    const assetbundlesconfig::Bundle& bundle) {
  const auto same = std::ranges::find_if(dropped_, [&](const auto& status) {
    // The whole serialized records are compared, so a change in CRC or size alone already makes a
    // new status.
    return veskel::ToBytes(status->Description()) == veskel::ToBytes(bundle);
  });
  if (same == dropped_.end()) return std::make_shared<AssetBundleStatus>(*this, bundle);
  auto status = std::move(*same);
  // Taken out of dropped_, so that no second entry gets the same status and the loop over outdated
  // ones doesn't stop it.
  dropped_.erase(same);
  return status;
}

void BundleLoader::ResetLoadedBundles() {
  if (!states_) return;
  for (auto& status : *states_) {
    // This copy has to be made before the next line moves the pointer away. Retire takes the other
    // share, as callers may hold plain pointers until the frame's end.
    if (status->IsLoaded() || status->IsLoading()) dropped_.push_back(status);
    Scene::Current().Retire(std::move(status));
  }
  states_.reset();
  statesByName_.clear();
}

void BundleLoader::StopLoaderRoutine() {
  for (const auto& [name, status] : statesByName_) status->StopLoading();
  // After a reset, downloads may still run for statuses that are no longer in the map.
  for (const auto& status : dropped_) status->StopLoading();
}

// ---- Assets ----

bool BundleLoader::IsInAssetBundle(std::string_view assetId) {
  const AssetBundlesDescription* manifest = UseAssetBundles() ? BundlesDescription() : nullptr;
  return manifest && manifest->IsInAssetBundle(assetId);
}

BundleLoader::Names BundleLoader::GetAssetBundleNames(std::string_view assetId) {
  if (!IsInAssetBundle(assetId)) return {};
  // Using description_ directly is right only after the check above, which has made sure that a
  // manifest is there.
  const auto names = description_->GetAssetBundleNames(assetId);
  return {names.begin(), names.end()};
}

std::string BundleLoader::GetBestMatchAssetBundleName(std::string_view assetId) {
  const AssetBundleStatus* status = GetBestMatchBundleStatus(GetAssetBundleNames(assetId));
  return status ? status->Name() : std::string();
}

AssetBundleStatus* BundleLoader::GetLoadedAssetBundleStatus(std::string_view assetId) {
  AssetBundleStatus* status = GetBestMatchBundleStatus(GetAssetBundleNames(assetId));
  return status && status->IsLoaded() ? status : nullptr;
}

// ---- Bundles ----

std::shared_ptr<AssetBundleStatus> BundleLoader::FindState(std::string_view bundleName) const {
  auto found = statesByName_.find(bundleName);
  // An exact name wins. Otherwise a name that ends in the plain extension gets the high variant
  // appended, which GetLodCorrectBundleName turns into the low one on a weak device.
  if (found == statesByName_.end() && bundleName.ends_with(kBundleExtension)) {
    const std::string high = fmt::format("{}.{}", bundleName, kAssetBundleVariantHigh);
    found = statesByName_.find(GetLodCorrectBundleName(high));
  }
  return found == statesByName_.end() ? nullptr : found->second;
}

AssetBundleStatus* BundleLoader::GetBundleStatus(std::string_view bundleName) const {
  return FindState(bundleName).get();
}

AssetBundleStatus* BundleLoader::GetBestMatchBundleStatus(
    std::span<const std::string> bundleNames) const {
  // Two passes over the names: a loaded bundle wins even if it is the other variant and comes
  // later in the list, which saves a download. Only if none is loaded does the variant for this
  // device count.
  for (const auto fits : {&AssetBundleStatus::IsLoaded, &AssetBundleStatus::IsMatchingLod}) {
    for (const std::string& name : bundleNames) {
      AssetBundleStatus* status = GetBundleStatus(name);
      if (status && (status->*fits)()) return status;
    }
  }
  return nullptr;
}

std::string BundleLoader::GetLodCorrectBundleName(std::string_view bundleName) {
  const bool low = Service<VornDevice>().isLowPerformance;
  const std::string_view right = low ? kAssetBundleVariantLow : kAssetBundleVariantHigh;
  const std::string_view wrong = low ? kAssetBundleVariantHigh : kAssetBundleVariantLow;
  std::string name(bundleName);
  if (name.ends_with(fmt::format("{}.{}", kBundleExtension, wrong))) {
    // Only the variant after the dot is replaced. Names without a variant, or with the right one,
    // come back unchanged.
    name.replace(name.size() - wrong.size(), wrong.size(), right);
  }
  return name;
}

BundleLoader::Names BundleLoader::GetPreloadBundleNames() const {
  Names names = GetConsistencyCheckBundleNames();
  // The result of FindState is used without a check, because these names come from statuses in
  // states_, which are in the map too.
  std::erase_if(names, [&](const auto& name) { return !FindState(name)->Description().preload; });
  return names;
}

BundleLoader::Names BundleLoader::GetConsistencyCheckBundleNames() const {
  Names names;
  if (!states_) return names;
  for (const auto& status : *states_) {
    if (status->IsMatchingLod()) names.push_back(status->Name());
  }
  return names;
}

bool BundleLoader::AreRequiredStartupBundlesCached() const {
  return UseAssetBundles() &&
         std::ranges::all_of(GetBundleStates(GetPreloadBundleNames()),
                             [](const auto& status) { return status->IsCached(); });
}

BundleLoader::States BundleLoader::GetBundleStates(const Names& bundleNames) const {
  States states;
  for (const std::string& name : bundleNames) {
    if (auto status = FindState(name)) {
      states.push_back(std::move(status));
    } else {
      Logger::WarnCh(LogChannels::Asset, "Failed to find asset bundle", name);
    }
  }
  return states;
}

BundleLoader::States BundleLoader::AddBundleDependencies(const States& states) const {
  States all;
  const auto add = [&all](const States& more) {
    for (const auto& status : more) {
      // Each status gets in once: two bundles that share one dependency give three entries, the
      // dependency first, and its size is summed once.
      if (!Contains(all, status)) all.push_back(status);
    }
  };
  for (const auto& status : states) add(GetBundleStates(status->Description().bundleDependencies));
  add(states);
  return all;
}

int64_t BundleLoader::CalculateTotalSize(const States& states) {
  int64_t total = 0;
  for (const auto& status : states) total += SizeOf(*status);
  return total;
}

int64_t BundleLoader::GetSizeToDownload(const Names& bundleNames) const {
  States states = AddBundleDependencies(GetBundleStates(bundleNames));
  std::erase_if(states, [](const auto& status) { return status->IsCached(); });
  return CalculateTotalSize(states);
}

// Who has it all needs no room, however full the disk is.
bool BundleLoader::HasRoomFor(const Names& bundleNames) const {
  const int64_t size = GetSizeToDownload(bundleNames);
  // Asks for more than twice the size: 300 MiB to download need over 600 MiB free.
  return size == 0 || 2 * size < FreeDiskBytes();
}

int64_t BundleLoader::FreeDiskBytes() const {
  return GetAvailableDiskSpaceBytes(process_->machine.persistentData.PathOf(""));
}

// What the manifest still names stays. Once deleted it would need as much room again, and the next
// start would find too little.
void BundleLoader::CheckForDiskSpace(const Names& bundleNames) {
  if (HasRoomFor(bundleNames)) return;
  DeleteOutdatedFiles();
  // Asked again from the start, since the deletion has changed the free space. Only if that wasn't
  // enough is the incident raised.
  if (HasRoomFor(bundleNames)) return;
  process_->errors.Throw({.errorCode = kNotEnoughSpace,
                          .friendlyMessage = Lang::Tran("asset-bundle-not-enough-space",
                                                        "Not enough disk space to install."),
                          .debugMessage = "Not enough disk space to install Asset Bundles."});
}

void BundleLoader::DeleteOutdatedFiles() {
  std::vector<BundleFiles::Key> current;
  // Needs states_ to be set, which InitializeBundleStates does before it checks the disk. Both
  // variants are kept, not just this device's.
  for (const auto& status : *states_) {
    std::string url = status->GetAssetBundleUrl();
    // For a bundle whose hash has changed since version 5 was recorded this gives 6, so the file
    // of version 5 is not kept.
    const int32_t version = cache_->VersionToLoad(status->Description(), url);
    current.push_back({std::move(url), version});
  }
  cache_->files.DeleteAllBut(current);
}

// ---- Unloading ----

void BundleLoader::UnloadAllBundles() {
  for (const auto& [name, status] : statesByName_) status->Unload();
  for (const auto& status : dropped_) status->Unload();
  // Those that stayed loaded or are still loading are kept, so that a later call can reach them.
  // The others are let go.
  std::erase_if(dropped_, [](const auto& old) { return !old->IsLoaded() && !old->IsLoading(); });
  loadedAssetBundles_.clear();
}

void BundleLoader::UnloadImmediateBundles() {
  // The member is emptied before the first Unload, so nothing that runs during the loop can change
  // the list it goes through.
  for (const auto& status : std::exchange(loadedAssetBundles_, {})) status->Unload();
}

// The files of two versions have the same names: the older one would answer for the newer.
void BundleLoader::UnloadDropped(std::string_view bundleName) {
  for (const auto& status : dropped_) {
    if (status->Name() != bundleName) continue;
    // Has to be cleared first, as the mark would hold back the Unload below.
    status->dontUnload = false;
    status->Unload();
  }
}

// ---- Errors ----

void BundleLoader::LogBundleError(const std::string& message) {
  Logger::Warn(kBundleWarning, message);
}

void BundleLoader::LogFatalBundleError(std::string message) {
  // Works only after Connect, since the incident goes to the process's error handler.
  process_->errors.Throw(
      {.errorCode = kBundleFailed,
       .friendlyMessage = Lang::Tran("bundle-failed", "Failed to download required assets"),
       .debugMessage = std::move(message)});
}

}  // namespace vorn
