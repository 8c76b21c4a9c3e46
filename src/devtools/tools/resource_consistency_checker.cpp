/*
 * Loads and releases the assets of the config one by one and adds those that fail to an error
 * file. The index of the last checked asset is saved as it goes, which lets a later run resume
 * there. The bundles are loaded before the first asset, and the world, the scene and the cache are
 * cleared at regular steps to keep memory down.
 */
#include "devtools/tools/resource_consistency_checker.h"

#include <fmt/format.h>

#include "content/loading/resource_loader.h"
#include "engine/assets/assets.h"
#include "foundation/logging/logger.h"
#include "session/client.h"
#include "session/session.h"
#include "ui/curtain/transition.h"
#include "view/travel/world_transition.h"
#include "view/world/world_view.h"

namespace vorn::ResourceConsistencyChecker {
namespace {

constexpr char kLastAssetIndexKey[] = "Consistency_LastAssetIndex";
constexpr char kErrorFile[] = "consistencyerrors.txt";

struct Check {
  RoutineHandle routine;
};

bool CheckMavelAsset(const std::string& id) {
  ResourceLoader& loader = Service<ResourceLoader>();
  Asset* asset = loader.Load(id);
  // After the release the pointer is only compared with null and no longer followed.
  loader.Release(asset);
  return asset != nullptr;
}

void AddError(const std::string& error) {
  Folder& data = Client::Instance().machine.persistentData;
  // The file is read and written back whole, with the new error on a line of its own at the end. A
  // missing file counts as empty.
  data.Write(kErrorFile, data.Read(kErrorFile).value_or("") + "\n" + error);
  Logger::WarnCh(LogChannels::Resource, error);
}

FrameRoutine LoadBundles() {
  // The lock is a local of the routine, so it is held until the bundles have been loaded.
  const Transition::Lock curtain = Transition::Show(TransitionType::Vorn);
  BundleLoader& bundles = Service<BundleLoader>();
  bundles.InitializeBundleStates();
  co_await bundles.LoadBundles(
      bundles.GetConsistencyCheckBundleNames(),
      [](float total, float, const std::string&) { Transition::SetProgress(total); });
}

FrameRoutine FreeMemory() {
  if (WorldView* view = WorldView::Current()) {
    // The view finishes its departure before it is destroyed. The cache is cleaned last, when the
    // world and the old scene have been replaced.
    co_await view->OnViewDeparture();
    WorldView::DestroyCurrent();
  }
  Scene::Current().Load(Service<Assets>().Load<ObjectTemplate>(kBlankScene));
  Service<ResourceLoader>().CleanCache();
  co_await NextFrame();
}

FrameRoutine CheckAll() {
  constexpr int32_t kRecordsAtATime = 10;
  co_await LoadBundles();
  Preferences& preferences = Client::Instance().machine.preferences;
  const int32_t first = preferences.GetInt(kLastAssetIndexKey);
  // Only a run from the first asset drops the old errors. A resumed one adds to them.
  if (first == 0) Client::Instance().machine.persistentData.Delete(kErrorFile);
  Logger::InfoCh(LogChannels::Resource, "Checking assets from number", first);
  for (int32_t i = first; i < static_cast<int32_t>(Data().mavelAssets.size()); ++i) {
    // This counts from the start of the list, not from where the run resumed: before 0, 10, 20 and
    // so on.
    if (i % kRecordsAtATime == 0) co_await FreeMemory();
    const std::string id = Data().mavelAssets[i].id;
    if (!CheckMavelAsset(id)) {
      AddError(fmt::format("Resource link '{}' contains no data at {}", id,
                           ResourceLoader::TryGetResPath(id)));
    }
    // Saved only after the check, so a run that is cut short while it loads asset 37 resumes at 36
    // and doesn't miss 37.
    preferences.SetInt(kLastAssetIndexKey, i);
    preferences.Save();
    co_await NextFrame();
  }
  // Without the key the next run begins at the first asset again.
  preferences.DeleteKey(kLastAssetIndexKey);
  preferences.Save();
  Logger::InfoCh(LogChannels::Resource, "Every asset has been checked.");
  PrintConsistencyResults();
}

}  // namespace

void RunCheck() {
  RoutineHandle& running = Service<Check>().routine;
  if (!running.IsRunning()) running = Session::Instance().Start(CheckAll());
}

void PrintConsistencyResults() {
  const auto errors = Client::Instance().machine.persistentData.Read(kErrorFile);
  Logger::InfoCh(LogChannels::Resource, "Consistency errors:", errors.value_or(" none"));
}

}  // namespace vorn::ResourceConsistencyChecker
