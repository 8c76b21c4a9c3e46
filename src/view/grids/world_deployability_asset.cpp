/*
 * Switches the zone's picture on or off each frame from the state of the battle. WorldChanged
 * supplies the director, and OnFrame drops it for good once the attack or the deploying is over.
 */
#include "view/grids/world_deployability_asset.h"

#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/world_attacker_state.h"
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
  // Hidden at once, because OnFrame does nothing until the world view is ready.
  SceneObjectUtils::SetActiveIfExists(deployZoneAsset_.Get(), false);
}

void WorldDeployabilityAsset::OnFrame() {
  if (!WorldView::IsReady()) return;
  if (director_ && (!director_->UserOnAttack() || director_->AreAllTroopsDeployed())) {
    director_ = nullptr;
  }
  // While a combiner fights, nobody else lands.
  const WorldAttackerState* attacker = director_ ? director_->World().AttackerState() : nullptr;
  // A combiner merely suspends the picture: the director is kept, so it returns afterwards.
  // ShowFor overrides both.
  const bool mayLand = director_ && !(attacker && attacker->CombinerActive());
  SceneObjectUtils::SetActiveIfExists(deployZoneAsset_.Get(), mayLand || shownFor_);
}

}  // namespace vorn
