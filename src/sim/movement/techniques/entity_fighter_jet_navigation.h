// An air strike: the unit takes off, circles its target and fires whenever it is in range. After
// its last shot it flies back to where it started, or only as far as open ground.
#pragma once

#include <cstdint>

#include "sim/movement/techniques/technique_navigation.h"
#include "sim/movement/vehicles/banking.h"
#include "sim/movement/vehicles/vehicle_sub_navigation_cruising.h"

namespace vorn {

class EntityFighterJetNavigation final : public TechniqueNavigation {
 public:
  EntityFighterJetNavigation(TileEntity& entity, const config::TechniqueAir& technique);

  void StartTechnique(Vector3 chosenPoint) override;
  void Tick(float deltaTime) override;
  void ApplyNavigation(float deltaTime) override;
  bool ReachedTargetPosition() const override;
  bool IsComplete() const override { return complete_; }
  void EndTechnique() override;
  std::optional<Vector3> GetTechniqueTarget() const override;  // the chosen point until it has one

  void StartFlyingHome();

 private:
  void OnCastComplete(const CastData& castData) override;
  void OnCastCancelled() override { BreakOff(); }
  Vector3 GetProjectedViewPosInternal(float deltaTime) const override;
  Quaternion GetProjectedViewOrientationInternal(float deltaTime) const override;

  void AcquireTarget();
  void InitStrafeRun();
  void FireIfInRange();
  void BreakOff();
  void AppendFinalTurn(Vector3 ahead);
  bool IsOverOpenGround() const;

  const config::TechniqueAir& technique_;
  VehicleSubNavigationAir air_;
  Banking banking_;
  Vector3 startPos_;
  Vector3 chosenPoint_;
  int32_t attacksToDo_;
  float flightTime_ = 0;      // [s]
  float flyingHomeTime_ = 0;  // [s]
  bool flyingHome_ = false;
  bool complete_ = false;
};

}  // namespace vorn
