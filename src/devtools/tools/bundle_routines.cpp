/*
 * Loads, unloads and clears asset bundles on a developer's demand, and turns bundle names into
 * menu paths. Loading everything and clearing the cache start from the same list of bundle states,
 * which is empty when bundles aren't in use or have no manifest. Loading everything runs as a
 * session routine behind the curtain, a single bundle goes straight to the resource loader, and
 * clearing ends in a restart.
 */
#include "devtools/tools/bundle_routines.h"

#include <algorithm>

#include "content/bundles/bundle_files.h"
#include "content/loading/resource_loader.h"
#include "foundation/logging/logger.h"
#include "platform/application.h"
#include "session/client.h"
#include "session/session.h"
#include "ui/curtain/transition.h"

namespace vorn {
namespace {

BundleLoader::States AllBundles() {
  BundleLoader& loader = Service<BundleLoader>();
  const AssetBundlesDescription* manifest =
      loader.UseAssetBundles() ? loader.BundlesDescription() : nullptr;
  if (!manifest) return {};
  BundleLoader::Names names;
  for (const auto& bundle : manifest->Bundles()) names.push_back(bundle.id);
  return loader.GetBundleStates(names);
}

FrameRoutine LoadAllTask() {
  BundleLoader::Names names;
  for (const auto& bundle : AllBundles()) {
    if (bundle->IsMatchingLod()) names.push_back(bundle->Name());
  }
  // The lock lives in the coroutine's frame, so it is held across the wait below until the routine
  // ends.
  const Transition::Lock curtain = Transition::Show(TransitionType::Vorn);
  // Counted now, because the names are moved away in the next statement.
  const size_t count = names.size();
  co_await Service<BundleLoader>().LoadBundles(
      std::move(names), [](float total, float /*bundle*/, const std::string& name) {
        Transition::SetProgress(total);
        Transition::SetText(name);
      });
  Logger::InfoCh(LogChannels::Asset, "Loaded all bundles:", count);
}

}  // namespace

std::string MenuPathOfBundle(std::string name) {
  constexpr std::string_view kEnding = ".assetbundle";
  const size_t ending = name.find(kEnding);  // "shared.assetbundle.low" has more behind it
  // Only the ending is cut out: "troop_lum.assetbundle.low" becomes "troop/lum.low".
  if (ending != name.npos) name.erase(ending, kEnding.size());
  std::ranges::replace(name, '_', '/');
  return name;
}

void LoadAllBundles() {
  Session::Instance().Start(LoadAllTask());
}

void LoadOneBundle(const std::string& name) {
  const AssetBundleStatus* bundle = Service<BundleLoader>().GetBundleStatus(name);
  if (!bundle || !bundle->IsMatchingLod()) {
    return Logger::WarnCh(LogChannels::Asset, "It isn't for this device:", name);
  }
  Service<ResourceLoader>().LoadBundlesAsync({name});
}

void ClearBundleCache() {
  BundleFiles files(Client::Instance().machine.persistentData.Below(BundleFiles::kFolder));
  Logger::Info("Clearing cache. Space occupied", files.UsedBytes(), "free", files.FreeBytes());
  for (const auto& bundle : AllBundles()) bundle->Unload();
  // Clearing can fail even after the unloading; the restart follows either way.
  if (files.Clear()) {
    Logger::Info("Cleaned cache. Space occupied", files.UsedBytes(), "free", files.FreeBytes());
  } else {
    Logger::Info(
        "Failed to clean cache - currently in use. Logout, kill the app, and try again before "
        "logging in?");
  }
  Service<Application>().restart();  // what is shown has just lost its assets
}

}  // namespace vorn
