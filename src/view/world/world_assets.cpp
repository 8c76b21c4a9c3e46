/*
 * Works out from a world's setup, settings and tunables which scenery scene it gets and which
 * bundles it needs, and loads the latter. Bundle names from two sources go into one list, lose
 * their duplicates, and reach the loader as a single request.
 */
#include "view/world/world_assets.h"

#include <fmt/format.h>

#include <vector>

#include "config/entities/factions.h"
#include "content/bundles/get_bundles_visitor.h"
#include "content/device/vorn_device.h"
#include "engine/scene/scene.h"
#include "foundation/collections/lists.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"
#include "records/config/game.h"
#include "records/config/ui.h"
#include "records/config/values.h"
#include "sim/battle/setups/setup_queries.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/world/tile_world.h"

namespace vorn {
namespace {

// Only the first match is replaced: "x/high/Canvas1" becomes "x/low/Canvas1" on a slow device and
// "x/high_android/Canvas1" on the others. A path without that part comes back as it was.
std::string SceneForThisDevice(std::string path) {
  constexpr std::string_view kHigh = "/high/Canvas";
  if (const size_t at = path.find(kHigh); at != std::string::npos) {
    path.replace(at, kHigh.size(),
                 Service<VornDevice>().isLowPerformance ? "/low/Canvas" : "/high_android/Canvas");
  }
  return path;
}

}  // namespace

std::string SceneryOf(const TileWorld& world) {
  const WorldSetup& setup = world.Setup();
  const config::CanvasConfig* canvas = setup.GetCanvasConfig(world.Settings().env);
  if (!canvas || !world.Tunables().Display_Canvas) return {};

  const config::FactionConfig* faction =
      world.IsFeatureEnabled(ClientFeatureType::AllianceRaidCanvas) ? GetCanvasFaction(setup)
                                                                    : nullptr;
  // Reached with null when the feature is off or when it yields no faction. The world's own
  // faction may be null as well, which the log line below allows for.
  if (!faction) faction = setup.GetWorldFaction();
  const config::FactionSceneBundle* bundle = Resolve(canvas->sceneBundle, faction);
  Logger::LogCh(LogChannels::Asset, "Using canvas config", canvas->id, "world faction",
                faction ? faction->id : "none", "sceneBundle.scene",
                bundle ? bundle->scene : "none");
  return bundle ? SceneForThisDevice(bundle->scene) : std::string();
}

FrameRoutine PreLoadBundlesTask(const TileWorld& world, ResourceLoader::OnListProgress onProgress) {
  // `world` is a reference, so whatever is read from it has to be read above the co_await: it may
  // be gone by the time the load ends.
  std::vector<std::string> wanted = GetBundlesToLoad(world);
  Logger::LogCh(LogChannels::Asset, "PreLoadBundlesTask got bundles to load:",
                fmt::format("{}", fmt::join(wanted, ",")));
  if (const UserProfile* user = world.Setup().User()) {
    GetPreloadAssetBundleNames(world.Settings().env, user->Faction().Faction(), wanted);
  }
  BundleLoader::Names names;
  // Keeps the first of each name in its order: a, b, a becomes a, b. The names are moved out, so
  // `wanted` is of no use afterwards.
  for (std::string& name : wanted) {
    if (!Contains(names, name)) names.push_back(std::move(name));
  }
  const RoutineHandle loading =
      Service<ResourceLoader>().LoadBundlesAsync(std::move(names), std::move(onProgress));
  co_await loading;
}

}  // namespace vorn
