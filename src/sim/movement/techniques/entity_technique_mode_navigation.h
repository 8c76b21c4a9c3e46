// A mode: for a fixed time the unit hunts its target as a vehicle and casts back to back. A wall on
// its way becomes the target first.
#pragma once

#include <span>

#include "sim/movement/paths/troop_path_finder_controls.h"
#include "sim/movement/techniques/firing_vehicle_navigation.h"

namespace vorn {

class EntityTechniqueModeNavigation final : public FiringVehicleNavigation {
 public:
  EntityTechniqueModeNavigation(TileEntity& entity, const config::TechniqueMode& technique);

  void StartTechnique(Vector3 chosenPoint) override;
  void Tick(float deltaTime) override;
  void ApplyNavigation(float deltaTime) override;
  bool ReachedTargetPosition() const override;
  bool IsComplete() const override { return endCountdown_ <= 0; }

 private:
  TileEntity* FindSpecialAttackTarget(Vector3 around);
  void TryToTargetEntity(TileEntity* desired);
  void HuntNearestTarget();
  void KeepOnHunting();
  void ReturnToStartingTarget();
  bool HasLostTarget() const;
  bool HasStoppedShort() const;
  void SetCourseForTarget();

  TileEntity* FindWallOnRouteTo(const TileEntity& target);
  bool MustGoRightUp() const;

  const config::TechniqueMode& technique_;
  float endCountdown_;                    // [s]
  float activeTime_ = 0;                  // [s]
  TileEntity* startingTarget_ = nullptr;  // it comes back to this one for as long as it stands
  const TileEntity* previousTarget_ = nullptr;  // at the end of the last step
  TroopPathSearch paths_;
};

}  // namespace vorn
