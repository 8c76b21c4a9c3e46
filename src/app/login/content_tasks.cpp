/*
 * Does the loading behind the curtain: bundles, common assets, shaders, and the first world. Each
 * Load is a routine that spreads its work over frames and reports text and progress through its
 * LoadingTask base, which sets the last step to 1 when Load returns. The tasks don't call each
 * other; the order between them comes from the dependencies that the login sets. The world comes
 * last, either as a restored battle or as whatever GoToFirstWorld chooses instead.
 */
#include "app/login/content_tasks.h"

#include <fmt/ranges.h>

#include <algorithm>

#include "app/app.h"
#include "app/login/shader_cache.h"
#include "config/entities/assets.h"
#include "config/environment/environment_values.h"
#include "content/loading/resource_loader.h"
#include "content/sound/sound.h"
#include "engine/drawing/drawing.h"
#include "foundation/logging/logger.h"
#include "foundation/text/lang.h"
#include "model/profile/player_env.h"
#include "net/client/unsavable_battle.h"
#include "net/login.h"
#include "platform/analytics/game_state_events.h"
#include "records/config/ui.h"
#include "session/client.h"
#include "session/session.h"
#include "sim/battle/restored_battle.h"
#include "sim/world/tile_world.h"
#include "ui/dialogs/root_ui.h"
#include "view/travel/scene_transitions.h"

namespace vorn {

std::vector<std::string> GetStartUpBundleNames() {
  const BundleLoader& bundles = Service<BundleLoader>();
  std::vector<std::string> names;
  for (const auto& status :
       bundles.AddBundleDependencies(bundles.GetBundleStates(bundles.GetPreloadBundleNames()))) {
    names.push_back(status->Name());
  }
  return names;
}

// ---- Bundles ----

void BundleLoadingTask::ComputeTaskWeight() {
  // To be called once bundleNames is filled, and before the login turns the weights into shares of
  // the bar. It replaces the default weight altogether.
  taskWeight = static_cast<float>(Service<BundleLoader>().GetSizeToDownload(bundleNames));
}

FrameRoutine BundleLoadingTask::Load() {
  BundleLoader& bundles = Service<BundleLoader>();
  // With no names the task ends at once and still counts as finished, so tasks that depend on it
  // go on.
  if (bundleNames.empty() || !bundles.UseAssetBundles()) co_return;
  // The text speaks of a download, so it is set only if at least one of the bundles isn't cached.
  if (!std::ranges::all_of(bundles.GetBundleStates(bundleNames), &AssetBundleStatus::IsCached)) {
    SetText(Lang::Tran("loading-bundles", "Downloading additional content... "));
  }
  Logger::InfoCh(LogChannels::Loading,
                 "Loading bundles:", fmt::to_string(fmt::join(bundleNames, ",")));
  const BundleLoader::OnListProgress onProgress = [this](float total, float, const std::string&) {
    // Maps the total onto 0.1 to 0.85 of this task: half loaded gives 0.1 + 0.75 * 0.5 = 0.475. A
    // total of 0 or 1 is passed over; the rest is filled when the task ends.
    if (total > 0 && total < 1) SetProgress(0.1f + 0.75f * total);
  };
  co_await bundles.LoadBundles(bundleNames, onProgress);
}

// ---- Assets ----

FrameRoutine AssetPreloadTask::Load() {
  co_await Seconds(0.2f);
  const config::Globals& globals = Data().Globals();
  for (const config::MavelAsset* asset : globals.preloadAssets()) co_await Preload(asset);
  co_await Preload(Data().UIConfig().canvasHud());
  co_await Preload(Data().UIConfig().messengerPanel());
  co_await Preload(Data().UIConfig().preBattle());
  Service<Sound>().EnsureInitialized();
  // With the 0.3 below this makes 0.9; the last tenth comes when Load has returned.
  AddProgress(0.6f);

  for (const config::BuildingTemplate* building : globals.preloadBuildings()) {
    co_await Preload(GetPrefab(GetQueryEnv(session_.Online().User()), building));
  }
  RootUI::Instance().PreloadFonts();
  AddProgress(0.3f);
  // Set at the very end, so whoever reads it finds the assets above already loaded.
  session_.Online().assetLoginFinished = true;
}

// One in a frame. Its bundle need not be among those of the start.
FrameRoutine AssetPreloadTask::Preload(const config::MavelAsset* asset) {
  // A null asset is skipped without costing a frame.
  if (!asset) co_return;
  const ResourceLoader::OnLoaded keep = [this](Asset* loaded) { textures_.emplace_back(loaded); };
  co_await Service<ResourceLoader>().LoadAsyncTask(asset->id, keep);
  co_await NextFrame();
}

// ---- Shaders ----

FrameRoutine ShaderWarmupTask::Load() {
  SetText(Lang::Tran("loading-warmupshaders", "Warming up Shaders"));
  // Gives the curtain a frame to show the text before the work below.
  co_await NextFrame();
  Client& client = Client::Instance();
  // The cache must be cleaned before the warm-up. The other way round, the shaders just compiled
  // could be thrown away again.
  Scenes().SetClientUpdated(CleanShaderCacheAfterUpdate(client.machine, client.app.appVersion));
  co_await NextFrame();
  Service<Drawing>().WarmUpShaders();
  // Clearing the text raises textUpdated, and the login then shows the text of another running
  // task, if one has any.
  SetText({});
}

// ---- The first world ----

RoutineHandle GoToFirstWorld(std::unique_ptr<TileWorld> battle) {
  // A battle to return to goes before everything else, even if somebody watches.
  if (battle) return Scenes().GoToWorld(std::move(battle));
  return Service<App>().isWatched ? Scenes().GoToHomeOrLastAttack() : Scenes().GoToHomeWorld();
}

FrameRoutine WorldLoadingTask::Load() {
  const bool mayRestore = Resolve(Config::Features().restoreOngoingBattle, false);
  const commands::PlayerToAttackTO* attack = mayRestore ? login_.ActiveAttack() : nullptr;
  // `attack` is now null in three cases: restoring is switched off, the login brought no active
  // attack, or the battle can't be saved any more. They all lead to the same text and to a null
  // battle.
  if (attack && IsUnsavable(session_.Online().Settings(), *attack)) attack = nullptr;
  SetText(attack ? Lang::Tran("loading-previous-attack", "Returning to battle...")
                 : Lang::Tran("loading-world", "Loading homeworld..."));
  co_await NextFrame();

  std::unique_ptr<TileWorld> battle =
      attack ? RestoreBattle(session_.Online().Host(), *attack) : nullptr;
  ReleaseTransition();  // the travel takes the curtain over
  const RoutineHandle travel = GoToFirstWorld(std::move(battle));
  co_await travel;
  GameStateEvents::PowerCoreBuildingEvents();
}

}  // namespace vorn
