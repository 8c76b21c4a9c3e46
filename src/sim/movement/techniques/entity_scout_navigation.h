// There and back: the unit drives to its target, casts once in passing, rounds the building and
// returns towards where it started. A wall cuts the run short.
#pragma once

#include "sim/movement/techniques/technique_navigation.h"
#include "sim/movement/vehicles/vehicle_sub_navigation_pathed.h"

namespace vorn {

class TileContainer;

class EntityScoutNavigation final : public TechniqueNavigation {
 public:
  EntityScoutNavigation(TileEntity& entity, const config::TechniqueScout& technique);

  void StartTechnique(Vector3 chosenPoint) override { FindSpecialAttackTarget(chosenPoint); }
  void Tick(float deltaTime) override;
  void ApplyNavigation(float deltaTime) override;
  bool IsComplete() const override { return hasReturned_; }

 private:
  void OnCastComplete(const CastData&) override { hasCast_ = true; }
  Vector3 GetProjectedViewPosInternal(float deltaTime) const override;

  void FindSpecialAttackTarget(Vector3 around);
  void SetOut();
  void LookForNextTarget();
  bool ShouldCastNow() const;
  void GoAfterTarget();
  bool RanIntoWall(const TileContainer* from, const TileContainer* to) const;

  bool HasComeBack() const;
  void CalcReturnPath();
  const TileEntity* FindBuildingAhead() const;
  void AppendLoopAround(const TileEntity& building);

  const config::TechniqueScout& technique_;
  VehicleSubNavigationPathed vehicle_;
  Vector3 startPos_;
  bool hasSetOut_ = false;
  bool blocked_ = false;  // it casts from where it is
  bool hasCast_ = false;
  bool hasReturned_ = false;
};

}  // namespace vorn
