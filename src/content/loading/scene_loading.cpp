#include "content/loading/scene_loading.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <filesystem>

#include "content/loading/resource_loader.h"
#include "engine/assets/decoder.h"
#include "engine/scene/scene.h"
#include "engine/templates/object_template.h"
#include "foundation/logging/logger.h"
#include "foundation/text/letter_case.h"

namespace vorn {
namespace {

constexpr float kBundleShare = 0.75f;  // of the progress
constexpr int32_t kMissingSceneError = 88;

std::string BuiltInSceneName(std::string_view path) {
  constexpr std::string_view kRoot = "Assets/", kExtension = ".xml";
  if (path.starts_with(kRoot)) path.remove_prefix(kRoot.size());
  if (path.ends_with(kExtension)) path.remove_suffix(kExtension.size());
  return std::string(path);
}

std::string SceneBundleName(const std::string& scenePath) {
  const std::string stem =
      std::string(kSceneBundlePrefix) + ToLower(std::filesystem::path(scenePath).stem().string());
  const std::string high =
      fmt::format("{}{}.{}", stem, kLodAssetBundleSuffix, kAssetBundleVariantHigh);
  return Service<BundleLoader>().HaveBundleNamed(high)
             ? Service<BundleLoader>().GetLodCorrectBundleName(high)
             : stem + std::string(kBundleExtension);
}

// If the bundle comes, its first scene replaces `sceneName`.
FrameRoutine LoadSceneBundle(std::string bundleName, std::string& sceneName,
                             BundleLoader::OnProgress onProgress, BundleLoader::OnError onError) {
  const auto report = [&](float total, float, const std::string&) {
    if (onProgress) onProgress(total * kBundleShare);
  };
  const BundleLoader::Names names{bundleName};
  co_await Service<BundleLoader>().LoadBundles(names, report, onError);

  const AssetBundleStatus* status = Service<BundleLoader>().GetBundleStatus(bundleName);
  if (!status || !status->IsLoaded()) co_return;
  const std::vector<std::string>& scenes = status->ScenePaths();
  Logger::InfoCh(LogChannels::Asset, fmt::format("Bundle {} scene paths:\n\t{}", bundleName,
                                                 fmt::join(scenes, "\n\t")));
  if (!scenes.empty() && !scenes.front().empty()) sceneName = scenes.front();
}

}  // namespace

FrameRoutine LoadSceneAsyncTask(std::string scenePath, BundleLoader::OnProgress onProgress,
                                BundleLoader::OnError onError) {
  std::string name = BuiltInSceneName(scenePath);
  if (Service<BundleLoader>().UseAssetBundles()) {
    co_await LoadSceneBundle(SceneBundleName(scenePath), name, onProgress, onError);
  }
  Logger::InfoCh(LogChannels::Asset, "LoadSceneAsync scene =", name);

  const Handle<const ObjectTemplate> scene =
      dynamic_cast<ObjectTemplate*>(ResourceLoader::LoadUnmanaged(name));
  co_await Service<Decoder>().Finish();
  if (!scene) {
    const std::string error = "Could not load the scene " + name;
    onError ? onError(error) : Logger::ErrorCh(LogChannels::Asset, kMissingSceneError, error);
    co_return;
  }
  const auto report = [&](float progress) {
    if (onProgress && progress < 1) onProgress(kBundleShare + (1 - kBundleShare) * progress);
  };
  co_await Scene::Current().LoadGradually(scene, report);
}

}  // namespace vorn
