// Moves the camera in once everybody has landed: the landing zone has served, and the player wants
// to see the fight. While he chooses what else must land there, it moves out again. A part of the
// HUDs of battles and of replays.

#include <utility>

#include "engine/templates/settings.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/setups/attacks/battle_view_tasks.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/tile_world.h"
#include "sim/world/world_entities.h"
#include "view/cameras/iso_camera.h"
#include "view/grids/world_deployability_asset.h"
#include "view/world/world_dependent.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

constexpr float kMoveInSeconds = 3;  // about as long as the troops need to the first building
constexpr float kMoveOutSeconds = 0.6f;
constexpr Vector2 kTowardsViewer{2, -2};  // [tiles] so that the HUD doesn't cover the base

bool HasEverybodyLanded(const TileWorld& world) {
  const BattleDirector& director = *world.BattleDirector();
  const config::CombinerLevelTemplate* combiner = world.Setup().combiner;
  return director.AreAllTroopsDeployed() && (!combiner || director.GetDeployedCombiner(combiner));
}

// Its castle may lie far off at one side.
Vector2 MiddleOfBase(const TileEntity& castle) {
  Vector2 sum = ToVector2(castle.CenterPosition());
  float count = 1;
  castle.World().Entities().ForEachTargetableBuilding([&](const EntityBuilding& building) {
    sum = sum + ToVector2(building.Entity().CenterPosition());
    ++count;
    return true;
  });
  return sum / count;
}

}  // namespace

class MoveInOnFight : public WorldDependent {
 public:
  void Declare(Settings& settings) override {
    WorldDependent::Declare(settings);
    settings.Require("zoom", zoom_);
  }

 private:
  void OnFrame() override {
    if (!World() || !View() || !HasEverybodyLanded(*World())) return;
    const WorldDeployabilityAsset* zone = View()->deployabilityAsset;
    const bool wanted = !zone || !zone->IsShownForMore();
    if (std::exchange(isIn_, wanted) == wanted) return;
    const TileEntity* castle = World()->Entities().FindCastle();
    IsoCamera* camera = View()->camera;
    if (!castle || !camera || camera->IsDragging() || camera->HasActiveSpecialCamera()) return;
    wanted ? MoveIn(*castle, *camera) : MoveOut(*castle, *camera);
  }

  void MoveIn(const TileEntity& castle, IsoCamera& camera) const {
    const float height = camera.HeightForWidth(camera.HeightAtZoom(zoom_));
    if (height >= camera.CameraHeight()) return;
    camera.SoftPanToPosition(MiddleOfBase(castle) + kTowardsViewer, kMoveInSeconds, height);
  }

  static void MoveOut(const TileEntity& castle, IsoCamera& camera) {
    const CameraIntro start = BattleCameraIntro(castle);
    const float height = camera.HeightForWidth(camera.HeightAtZoom(start.endZoom));
    camera.SoftPanToPosition(start.target, kMoveOutSeconds, height);
  }

  float zoom_ = 0;  // of the camera, from 0, the closest, to 1
  bool isIn_ = false;
};

REGISTER_COMPONENT(MoveInOnFight);

}  // namespace vorn
