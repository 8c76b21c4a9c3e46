// Moves the camera in once everybody has landed and come near: the landing zone has served, and the
// player wants to see the fight. While he chooses what else must land there, it moves out again. A
// part of the HUDs of battles and of replays, of which most follow where the attacker looked.

#include <algorithm>
#include <utility>

#include "engine/templates/settings.h"
#include "foundation/math/rect.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/setups/attacks/battle_view_tasks.h"
#include "sim/battle/setups/replays/replay_world_setup.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/tile_world.h"
#include "sim/world/world_entities.h"
#include "view/cameras/iso_camera.h"
#include "view/grids/world_deployability_asset.h"
#include "view/world/tile_view_utils.h"
#include "view/world/world_dependent.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

constexpr float kMoveInSeconds = 2;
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

struct FightView {
  Vector2 middle;  // [tiles]
  float height;
};

// Whether all attackers would be on the screen, clear of its edges and of the deploy bar. What a
// view shows grows with the height, so each is looked for where the present one has the same place.
bool ShowsAttackers(const TileWorld& world, const IsoCamera& camera, const FightView& view) {
  constexpr float kEdge = 0.1f;  // all in shares of the screen
  constexpr Rect kDeployBar{0, 0, 0.46f, 0.3f};
  const Vector2 middle =
      ToVector2(TileViewUtils::GetGroundPointFromScreenCenter(*camera.theCamera));
  const float scale = camera.CameraHeight() / view.height;
  return std::ranges::all_of(world.Entities().All(), [&](const TileEntity* entity) {
    if (!entity->IsUnit() || &entity->Owner() != world.OffensiveOwner() ||
        !entity->Status().Alive()) {
      return true;
    }
    const Vector2 place = middle + (ToVector2(entity->CenterPosition()) - view.middle) * scale;
    const Vector3 seen = camera.theCamera->WorldToViewport({place.x, 0, place.y});
    return std::min(seen.x, seen.y) > kEdge && std::max(seen.x, seen.y) < 1 - kEdge &&
           !kDeployBar.Contains({seen.x, seen.y});
  });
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
    const auto* replay = dynamic_cast<const ReplayWorldSetup*>(&World()->Setup());
    if (replay && replay->FindFirstCamera()) return;
    const WorldDeployabilityAsset* zone = View()->deployabilityAsset;
    const bool wanted = !zone || !zone->IsShownForMore();
    const TileEntity* castle = World()->Entities().FindCastle();
    IsoCamera* camera = View()->camera;
    if (wanted == isIn_ || !castle || !camera) return;
    const FightView fight{MiddleOfBase(*castle) + kTowardsViewer,
                          camera->HeightForWidth(camera->HeightAtZoom(zoom_))};
    if (wanted && !ShowsAttackers(*World(), *camera, fight)) return;
    isIn_ = wanted;
    if (camera->IsDragging() || camera->HasActiveSpecialCamera()) return;
    wanted ? MoveIn(fight, *camera) : MoveOut(*castle, *camera);
  }

  static void MoveIn(const FightView& fight, IsoCamera& camera) {
    if (fight.height >= camera.CameraHeight()) return;
    camera.SoftPanToPosition(fight.middle, kMoveInSeconds, fight.height);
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
