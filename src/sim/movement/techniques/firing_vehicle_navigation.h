// What the gunner's technique and the mode have in common: the unit drives until its target is in
// range, backs away from one that is too close, and fires where it stands.
#pragma once

#include "sim/movement/techniques/technique_navigation.h"
#include "sim/movement/vehicles/vehicle_sub_navigation_pathed.h"

namespace vorn {

class FiringVehicleNavigation : public TechniqueNavigation {
 public:
  std::optional<Vector3> GetTechniqueTarget() const override;

 protected:
  FiringVehicleNavigation(TileEntity& entity, const config::TechniqueTemplate& technique);

  // Otherwise the older rules hold, by which this class measures ranges itself.
  bool UsesUnifiedRange() const;

  // ---- All of these need a target ----
  // From now on it aims beside each target's centre by as much as the point is beside this one's.
  void AimAtLocation(Vector3 point, bool newTarget);
  float GapToTarget() const;  // [tiles] from outline to outline
  bool IsTooCloseByOldRules() const;
  // Towards the target's centre, or else to the middle of the ability's range.
  void SetCourse(bool standOff);
  bool CanHitTarget() const;
  void Fire() { CastAtTarget(targetOffset_); }

  void Drive(float deltaTime);
  bool HasReachedEndOfPath() const { return vehicle_.HasReachedEndOfPath(); }

  bool drivingThisTick_ = false;  // for views

 private:
  Vector3 GetProjectedViewPosInternal(float deltaTime) const override;
  Vector3 StandOffPoint() const;
  bool IsInRangeByOldRules(Vector3 point) const;

  VehicleSubNavigationPathed vehicle_;
  Vector3 targetOffset_;
};

}  // namespace vorn
