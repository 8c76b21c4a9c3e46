// Drives a troop to where it was deployed. The drive is over at the end of its path, at a wall, in
// range of the enemy onto which the troop was dropped, or when the troop is hit.
#pragma once

#include <optional>
#include <vector>

#include "sim/movement/entity_navigation.h"
#include "sim/movement/vehicles/vehicle_sub_navigation_cruising.h"

namespace vorn {

class EntranceNavigation : public EntityNavigation {
 public:
  explicit EntranceNavigation(const config::EntranceTemplate& entrance) : entrance_(entrance) {}

  // Once it is the entity's navigation, and before all else.
  void StartEntrance(Vector2 target);
  bool IsComplete() const { return isFinished_; }
  // Sets the troop down. Gives the enemy onto which it was dropped, if any.
  TileEntity* EndEntrance();
  // For showing the way: a point for every `resolution` tiles of it.
  std::vector<Vector2> GetPath(float resolution) { return subNavigation_->GetPath(resolution); }

  void Tick(float deltaTime) override { ApplyNavigation(deltaTime); }
  void ApplyNavigation(float deltaTime) override;
  bool IsTargetable() const override { return targetable_; }

 protected:
  void OnReceivedAttack(AttackData& attack) override;
  Vector3 GetProjectedViewPosInternal(float deltaTime) const override;

 private:
  bool HasEnemyInRange() const;

  const config::EntranceTemplate& entrance_;
  std::optional<VehicleSubNavigationEntrance> subNavigation_;
  TileEntity* enemyAtTarget_ = nullptr;
  bool targetable_ = false;
  bool isFinished_ = false;
};

}  // namespace vorn
