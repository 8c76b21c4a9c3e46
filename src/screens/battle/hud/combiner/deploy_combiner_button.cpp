/*
 * Offers the attacker's combiner and sends it in at most once. SetCombiner fills the button and
 * disables it straight away if the combiner can't be spent; otherwise it loads the voice ahead of
 * the landing. TryDeploy finds a landing place, marks the button spent, shows the landing and
 * gives the order.
 */
#include "screens/battle/hud/combiner/deploy_combiner_button.h"

#include <string>

#include "config/entities/assets.h"
#include "config/entities/names.h"
#include "content/loading/resource_loader.h"
#include "engine/templates/component_class.h"
#include "foundation/text/lang.h"
#include "model/profile/player_env.h"
#include "model/profile/user_profile.h"
#include "records/config/combat.h"
#include "records/config/entity.h"
#include "screens/battle/hud/markers/deploy_radius_view.h"
#include "screens/shared/portraits/portrait.h"
#include "session/session.h"
#include "sim/battle/inputs/input_provider.h"
#include "sim/battle/world_attacker_state.h"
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
  // haveSpent_ makes this false as soon as the order is given, whatever the attacker's state says
  // by then.
  return combiner_ && !haveSpent_ && AttackerState() && AttackerState()->CanSpendCombiner();
}

TryDeployResult DeployCombinerButton::TryDeploy(Vector2 tile) {
  if (!CanDeploy()) return TryDeployResult::FailGeneric;
  const std::optional<Vector2> place = FindLanding(*combiner_, tile);
  if (!place) return TryDeployResult::FailNoRoom;
  // Spent only once a place is found, so a tap without room leaves the button ready for another
  // try.
  Spend();
  ShowLanding(*combiner_, *place, GetDeploySoundEvent(combiner_));
  PrimaryWorld()->InputProvider()->AddCombinerDeploy(place->x, place->y, *combiner_);
  return TryDeployResult::Success;
}

DeployRadiusView* DeployCombinerButton::MakeReach() const {
  return DeployTroopRadiusView::Create(*combiner_);
}

// Nothing here sets haveSpent_ back, so this is final for the button, even if SetCombiner is
// called again.
void DeployCombinerButton::Spend() {
  haveSpent_ = true;
  SetSelection(false);
  Button().Disable();
}

REGISTER_COMPONENT(DeployCombinerButton);

}  // namespace vorn
