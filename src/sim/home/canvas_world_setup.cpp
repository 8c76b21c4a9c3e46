#include "sim/home/canvas_world_setup.h"

#include <limits>
#include <utility>

#include "config/game_data.h"
#include "foundation/text/lang.h"
#include "sim/home/canvas_world_session.h"
#include "sim/home/edit_mode.h"
#include "sim/host/home_actions.h"
#include "sim/host/world_host.h"
#include "sim/movement/shuttles/shuttle_traffic.h"
#include "sim/world/factories/entity_factories.h"
#include "sim/world/tile_world.h"

namespace vorn {

CanvasWorldSetup::CanvasWorldSetup(WorldHost& host, config::VillageLayout ofLayout,
                                   std::vector<WorldPlayerInfo> ofPlayers)
    : WorldSetup(host, std::move(ofLayout), std::move(ofPlayers)) {
  maxDeployabilityGridCycle = std::numeric_limits<int32_t>::max();
  showUIOverlays = true;
  isUserHomeworld = true;
}

EntityFactory& CanvasWorldSetup::MakeFactory(TileWorld& world) const {
  return world.New<CanvasEntityFactory>();
}

WorldSession& CanvasWorldSetup::MakeSession(TileWorld& world) const {
  return world.New<CanvasWorldSession>();
}

void CanvasWorldSetup::AttachWorldComponents(TileWorld& world) {
  world.Add<EditMode>();
  world.Add<ShuttleTraffic>();
  Host().Home().AttachControllers(world);
}

std::vector<float> CanvasWorldSetup::GetPathfinderRadiuses() const {
  return RadiusesOrDefault(Data().WorldConfig().collidableRadiusRangesCanvas);
}

std::string CanvasWorldSetup::GetLoadingString() const {
  return Lang::Tran("loading-world-canvas", "Returning to the base of operations...");
}

}  // namespace vorn
