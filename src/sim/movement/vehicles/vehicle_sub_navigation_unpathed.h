// Roams the home base without a path until it has covered a distance. It feels for free ground
// ahead and to both sides; its nose turns that way, and its motion follows the nose, so it drifts.
#pragma once

#include "records/forward.h"
#include "sim/movement/vehicles/vehicle_sub_navigation.h"

namespace vorn {

class VehicleSubNavigationUnpathed : public VehicleSubNavigation {
 public:
  // For an entity that has a navigation. `distance` [tiles] is how far it is to go.
  VehicleSubNavigationUnpathed(TileEntity& entity, const config::CanvasVehicleFormTemplate& form,
                               float distance)
      : VehicleSubNavigation(entity), form_(form), distanceLeft_(distance) {}

  bool Drive(float deltaTime) override;
  bool HasReachedEndOfPath() const override { return distanceLeft_ <= 0; }
  Vector3 GetProjectedViewPosition(float deltaTime) const override;

 private:
  Vector3 CalculatePreferredSteeringDirection();
  float DoLookAhead(Vector3 direction) const;
  bool CheckTile(Vector3 position) const;

  bool DoSteering(float deltaTime, Vector3 target);
  void Turn(float deltaTime, Vector3 target);
  Vector3 WithClimb(Vector3 step, float deltaTime);
  bool Move(Vector3 step) const;

  const config::CanvasVehicleFormTemplate& form_;
  float distanceLeft_;
  float speed_ = 0;  // [tiles/s] in the last tick
  bool landing_ = false;

  bool hasEverSetFacing_ = false;
  Vector3 driveFaceDir_;
  Vector3 driveMoveDir_;
  bool prevLeft_ = false;  // the side that it chose last
  float timeTurning_ = 0;  // [s] the longer a turn lasts, the tighter it gets
  float blockedTime_ = 0;  // [s] the longer it is stuck, the wider it looks
};

}  // namespace vorn
