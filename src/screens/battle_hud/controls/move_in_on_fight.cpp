// Moves the camera in once everybody has landed: the landing zone has served, and the player wants
// to see the fight. A part of the HUDs of battles and of replays.

#include "engine/templates/settings.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/tile_world.h"
#include "sim/world/world_entities.h"
#include "view/cameras/iso_camera.h"
#include "view/world/world_dependent.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

constexpr float kMoveInSeconds = 3;       // about as long as the troops need to the first building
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
    if (!World() || !HasEverybodyLanded(*World())) return;
    SetEnabled(false);
    const TileEntity* castle = World()->Entities().FindCastle();
    IsoCamera* camera = View() ? View()->camera.Get() : nullptr;
    if (!castle || !camera || camera->IsDragging() || camera->HasActiveSpecialCamera()) return;
    const float height = camera->HeightForWidth(camera->HeightAtZoom(zoom_));
    if (height >= camera->CameraHeight()) return;
    camera->SoftPanToPosition(MiddleOfBase(*castle) + kTowardsViewer, kMoveInSeconds, height);
  }

  float zoom_ = 0;  // of the camera, from 0, the closest, to 1
};

REGISTER_COMPONENT(MoveInOnFight);

}  // namespace vorn
