/*
 * Puts together the world of the player's base: it sets the flags, chooses the entity factory and
 * the session, and attaches the components. Editing and shuttle traffic come with every such
 * world, while the director, the troops and the drones are added only where the user's own base is
 * on show.
 */
#include "sim/home/canvas_world_setup.h"

#include <limits>
#include <utility>

#include "config/game_data.h"
#include "foundation/text/lang.h"
#include "model/profile/user_profile.h"
#include "sim/home/canvas_world_session.h"
#include "sim/home/edit_mode.h"
#include "sim/home/editor/world_editor.h"
#include "sim/home/life/canvas_director.h"
#include "sim/home/life/canvas_troop_controller.h"
#include "sim/home/life/drone_controller.h"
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
  // Made first because the editor takes a reference to it; the director in turn takes the editor.
  auto& editMode = world.Add<EditMode>();
  world.Add<ShuttleTraffic>();
  auto& editor = world.Add<WorldEditor>(editMode);

  // The rest is there to be seen, which neither a server's base is nor that of a profile's copy.
  UserProfile* user = User();
  // The profiles are compared by address, so a copy with the same contents ends here too. Past
  // this line user isn't null, which the reference for the troop controller relies on.
  if (Host().headless || !user || Defender()->profile != user) return;
  world.Add<CanvasDirector>(editor);
  world.Add<CanvasTroopController>(*user);
  world.Add<DroneController>();
}

std::vector<float> CanvasWorldSetup::GetPathfinderRadiuses() const {
  return RadiusesOrDefault(Data().WorldConfig().collidableRadiusRangesCanvas);
}

std::string CanvasWorldSetup::GetLoadingString() const {
  return Lang::Tran("loading-world-canvas", "Returning to the base of operations...");
}

}  // namespace vorn
