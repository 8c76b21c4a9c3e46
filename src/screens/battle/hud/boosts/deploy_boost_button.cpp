/*
 * Turns a tap into an order for the attacker's boost. TryDeploy asks CanDeploy, then has
 * FindBoostTile settle on a whole tile and FindBoostTargets look for somebody to reach from there,
 * and passes the order to the world's input provider last. SetBoost has to come first, as the
 * checks, the order and the reach all work with the boost it stores.
 */
#include "screens/battle/hud/boosts/deploy_boost_button.h"

#include "config/entities/techniques.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/math/rounding.h"
#include "foundation/text/lang.h"
#include "model/profile/player_env.h"
#include "model/profile/user_profile.h"
#include "records/config/combat.h"
#include "screens/battle/hud/markers/deploy_radius_view.h"
#include "screens/shared/portraits/portrait.h"
#include "session/session.h"
#include "sim/battle/inputs/input_provider.h"
#include "sim/battle/inputs/world_inputs.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/combat/abilities/cast_data.h"
#include "sim/combat/battle_boosts.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/tile_world.h"
#include "ui/labels/populate_util.h"
#include "ui/stats/stat_descriptions.h"

namespace vorn {

// The tapped point is rounded before the world is asked for a place near it, with halves going to
// the even neighbour: (3.5, 2.5) asks near (4, 2). The answer is rounded again, since it comes as
// floats and an order takes whole tiles.
std::optional<TilePosition> FindBoostTile(const TileWorld& world, const config::BattleBoost& boost,
                                          Vector2 point) {
  const auto whole = [](float value) { return static_cast<float>(RoundToEvenInt(value)); };
  const auto place =
      world.Inputs().GetDeployablePositionNear(whole(point.x), whole(point.y), boost);
  if (!place) return std::nullopt;
  return TilePosition{RoundToEvenInt(place->x), RoundToEvenInt(place->y)};
}

std::vector<TileEntity*> FindBoostTargets(TileWorld& world, const config::BattleBoost& boost,
                                          TilePosition tile) {
  CastData trial;  // not the world's, which would keep it
  // The entity of the attacking side stands in as both producer and target, and the tile enters
  // the search through targetPosition alone.
  trial.producer = trial.target = &world.OffensiveOwner()->Entity();
  trial.targetPosition = tile.ToCentreVector3();
  return FindEligibleBoostTargets(trial, boost);
}

void DeployBoostButton::Declare(Settings& settings) {
  ToggleDeployButton::Declare(settings);
  settings.Add("whereLabel", whereLabel_);
}

void DeployBoostButton::SetBoost(const config::BattleBoost& boost) {
  boost_ = &boost;
  // The picture made for the interface goes first; the general image fills in where a boost has
  // none.
  Show(boost.uiImage() ? PortraitOf(boost.uiImage()) : PortraitOf(boost.image()),
       Lang::Tran(boost.name),
       TranslateDescription(&boost, GetCurrentBoostLevel(GetQueryEnv(User()), &boost)));
  PopulateUtil::Tran(whereLabel_,
                     GetBoostSpawnedTroop(boost) ? "battle-boost-lands" : "battle-boost-tip");
  SetHighlightKey("boost-deploy");
}

// False until SetBoost has been called, and also while there is no attacker state to ask.
bool DeployBoostButton::CanDeploy() const {
  return boost_ && AttackerState() && AttackerState()->CanSpendBoost();
}

TryDeployResult DeployBoostButton::TryDeploy(Vector2 tile) {
  if (!CanDeploy()) return TryDeployResult::FailGeneric;
  TileWorld& world = *PrimaryWorld();
  const std::optional<TilePosition> place = FindBoostTile(world, *boost_, tile);
  if (!place) return TryDeployResult::FailNoRoom;
  // The targets are sought from the tile that was found and not from the tapped point, so the
  // check holds for the very place that is ordered.
  if (FindBoostTargets(world, *boost_, *place).empty()) return TryDeployResult::FailNoTarget;
  world.InputProvider()->AddBoostDeploy(place->x, place->y, *boost_);
  return TryDeployResult::Success;
}

// Needs a boost to have been set, because it is dereferenced here without a test.
DeployRadiusView* DeployBoostButton::MakeReach() const {
  return DeployBoostRadiusView::Create(*boost_);
}

REGISTER_COMPONENT(DeployBoostButton);

}  // namespace vorn
