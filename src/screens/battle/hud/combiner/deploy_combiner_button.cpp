#include "screens/battle/hud/combiner/deploy_combiner_button.h"

#include <string>

#include "config/entities/assets.h"
#include "config/entities/names.h"
#include "content/loading/resource_loader.h"
#include "content/sound/sound.h"
#include "engine/templates/component_class.h"
#include "foundation/text/lang.h"
#include "model/profile/player_env.h"
#include "model/profile/user_profile.h"
#include "records/config/combat.h"
#include "records/config/entity.h"
#include "screens/battle/hud/markers/deploy_radius_view.h"
#include "screens/battle/hud/previews/troop_visualiser.h"
#include "screens/shared/portraits/portrait.h"
#include "session/session.h"
#include "sim/battle/inputs/input_provider.h"
#include "sim/battle/inputs/world_inputs.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/world/space/tile_map.h"
#include "sim/world/tile_world.h"
#include "ui/buttons/button_symbol.h"

namespace vorn {

void DeployCombinerButton::SetCombiner(const config::CombinerLevelTemplate& combiner) {
  combiner_ = &combiner;
  const QueryEnv env = GetQueryEnv(User());
  Show(PortraitOf(combiner.combiner()), GetName(env, &combiner),
       Lang::Tran("battle-hud-combiner-deploy-description"));
  SetHighlightKey("combiner-deploy");

  if (!CanDeploy()) return Spend();
  if (const config::MavelAsset* voice = GetCombinerDepolySFXAsset(env, combiner.combiner_id)) {
    Service<ResourceLoader>().LoadAudio(combiner.combiner_id, voice, true);
  }
}

bool DeployCombinerButton::CanDeploy() const {
  return combiner_ && !haveSpent_ && AttackerState() && AttackerState()->CanSpendCombiner();
}

TryDeployResult DeployCombinerButton::TryDeploy(Vector2 tile) {
  if (!CanDeploy()) return TryDeployResult::FailGeneric;
  TileWorld& world = *PrimaryWorld();
  const TileContainer* ground = world.Tiles().Get(tile.x, tile.y);
  if (ground && ground->GetWallOrBuildingOrObstacle()) return TryDeployResult::FailNoRoom;
  const auto position = world.Inputs().GetDeployablePositionNear(tile.x, tile.y, combiner_);
  if (!position) return TryDeployResult::FailNoRoom;

  Spend();
  TroopVisualiser::ShowEntrance(world, *combiner_, *position);
  world.InputProvider()->AddCombinerDeploy(position->x, position->y, *combiner_);
  if (const std::string_view voice = GetDeploySoundEvent(combiner_); !voice.empty()) {
    Service<Sound>().PostVOEvent(voice);
  }
  return TryDeployResult::Success;
}

DeployRadiusView* DeployCombinerButton::MakeReach() const {
  return DeployTroopRadiusView::Create(*combiner_);
}

void DeployCombinerButton::Spend() {
  haveSpent_ = true;
  SetSelection(false);
  Button().Disable();
}

REGISTER_COMPONENT(DeployCombinerButton);

}  // namespace vorn
