// A salvo: the unit drives into range, fires a number of shots and pauses. One that is stuck on
// its way fires from where it is.
#pragma once

#include <cstdint>

#include "sim/movement/techniques/firing_vehicle_navigation.h"

namespace vorn {

class EntityGunnerNavigation final : public FiringVehicleNavigation {
 public:
  EntityGunnerNavigation(TileEntity& entity, const config::TechniqueGunner& technique);

  void StartTechnique(Vector3 chosenPoint) override;
  void Tick(float deltaTime) override;
  void ApplyNavigation(float deltaTime) override;
  bool IsComplete() const override { return HasFiredAll() && endCountdown_ <= 0; }

 private:
  void OnCastComplete(const CastData&) override { ++numHitsDone_; }
  Quaternion GetProjectedViewOrientationInternal(float deltaTime) const override;

  void FindSpecialAttackTarget(Vector3 around);
  void TickIdleTime(float deltaTime);
  bool ShouldCastNow() const;
  bool HasFiredAll() const;

  const config::TechniqueGunner& technique_;
  int32_t numHitsDone_ = 0;
  float fireCountdown_;  // [s] before the first shot
  float endCountdown_;   // [s] after the last
  float idleTime_ = 0;   // [s] for which it has hardly moved
  Vector3 lastPosition_;
  bool reversing_ = false;  // for views
};

}  // namespace vorn
