// The button of the one boost that the attacker may cast in a battle.
#pragma once

#include <optional>
#include <vector>

#include "screens/battle/hud/deploy/toggle_deploy_button.h"
#include "sim/world/space/tile_position.h"

namespace vorn {

class Label;
class TileEntity;
class TileWorld;

// An order for a boost names a whole tile, and it is cast over the middle of that. This is the one
// for a tap at that point [tiles]; none where it can't be ordered.
std::optional<TilePosition> FindBoostTile(const TileWorld& world, const config::BattleBoost& boost,
                                          Vector2 point);
// Whom the attacker's boost would reach from there.
std::vector<TileEntity*> FindBoostTargets(TileWorld& world, const config::BattleBoost& boost,
                                          TilePosition tile);

class DeployBoostButton : public ToggleDeployButton {
 public:
  void SetBoost(const config::BattleBoost& boost);

  bool CanDeploy() const override;
  TryDeployResult TryDeploy(Vector2 tile) override;  // refused where it would reach nobody
  DeployRadiusView* MakeReach() const override;

  void Declare(Settings& settings) override;

 private:
  Handle<Label> whereLabel_;  // where it may be tapped
  const config::BattleBoost* boost_ = nullptr;
};

}  // namespace vorn
