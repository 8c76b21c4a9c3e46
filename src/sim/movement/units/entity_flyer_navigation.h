// A flying troop in battle. It needs no path finder: it flies one strafing run over its target
// after another, and its abilities fire whenever they can.
#pragma once

#include <optional>

#include "sim/movement/entity_navigation.h"
#include "sim/movement/vehicles/banking.h"
#include "sim/movement/vehicles/vehicle_sub_navigation_cruising.h"

namespace vorn {

class EntityFlyerNavigation : public EntityNavigation {
 public:
  void SetParent(TileEntity& parent) override;
  void Tick(float deltaTime) override;
  void ApplyNavigation(float deltaTime) override;

 protected:
  void OnPreferenceOverrideChanged() override;
  Vector3 GetProjectedViewPosInternal(float deltaTime) const override;
  Quaternion GetProjectedViewOrientationInternal(float deltaTime) const override;

 private:
  Vector3 ChooseAimPoint() const;
  void CalcStrafeRun();

  std::optional<VehicleSubNavigationAir> airNavigation_;
  Banking banking_{/*radiansPerSecond=*/6};
};

using StrafeRun = SmallVector<Vector3, 40>;

// The waypoints of one run: ahead, round until the aim is within 60 degrees, then straight at it.
StrafeRun PlanStrafeRun(Vector3 center, Vector3 facing, Vector3 aim);

}  // namespace vorn
