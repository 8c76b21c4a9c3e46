/*
 * Tries the font set with what is already loaded, and only if that gives none downloads its bundle
 * and tries once more. The record is used again after the download, so it must outlive the
 * routine.
 */
#include "content/fonts/font_replacement_set_loader.h"

#include "content/fonts/font_replacement_set.h"
#include "content/loading/resource_loader.h"
#include "engine/scene/scene.h"
#include "foundation/logging/logger.h"
#include "records/config/values.h"

namespace vorn {
namespace {

bool TryApplyCustomFont(const config::MavelAsset* customFont) {
  auto* set = Service<ResourceLoader>().Load<FontReplacementSet>(customFont);
  if (set) set->Replace();
  return set != nullptr;
}

FrameRoutine DownloadCustomFont(const config::MavelAsset* customFont) {
  ResourceLoader& loader = Service<ResourceLoader>();
  // Held in the routine's frame, so it stays until the routine ends, also by the early return.
  const auto curtain = loader.ports.showLoadingCurtain();
  if (!customFont || !customFont->bundle()) co_return;
  const RoutineHandle download = loader.LoadBundleAsync(
      customFont->bundle()->id,
      [&loader](float progress) { loader.ports.showCurtainProgress("downloading-font", progress); },
      [](const std::string& error) {
        Logger::WarnCh(LogChannels::Asset, "Error downloading auto bundles: ", error);
      });
  if (download.IsRunning()) co_await download;
}

FrameRoutine LoadCustomFont(const config::MavelAsset* customFont, std::function<void()> complete) {
  if (!TryApplyCustomFont(customFont)) {
    co_await DownloadCustomFont(customFont);
    // The result doesn't matter here: after a second failure the fonts stay as they were, and the
    // caller still hears that it is over.
    TryApplyCustomFont(customFont);
  }
  if (complete) complete();
}

}  // namespace

void FontReplacementSetLoader::Load(const config::MavelAsset* customFont,
                                    std::function<void()> complete) {
  Service<ResourceLoader>().Start(LoadCustomFont(customFont, std::move(complete)));
}

}  // namespace vorn
