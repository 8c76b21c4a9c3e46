#include "view/grids/world_deployability_asset.h"

#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "sim/battle/battle_director.h"
#include "sim/world/tile_world.h"
#include "view/world/world_view.h"

namespace vorn {

REGISTER_COMPONENT(WorldDeployabilityAsset);

void WorldDeployabilityAsset::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("deployZoneAsset", deployZoneAsset_);
}

void WorldDeployabilityAsset::WorldChanged(TileWorld* world) {
  director_ = world ? world->BattleDirector() : nullptr;
  shownFor_ = nullptr;
  SceneObjectUtils::SetActiveIfExists(deployZoneAsset_.Get(), false);
}

void WorldDeployabilityAsset::OnFrame() {
  if (!WorldView::IsReady()) return;
  if (director_ && (!director_->UserOnAttack() || director_->AreAllTroopsDeployed())) {
    director_ = nullptr;
  }
  SceneObjectUtils::SetActiveIfExists(deployZoneAsset_.Get(), director_ || shownFor_);
}

}  // namespace vorn
