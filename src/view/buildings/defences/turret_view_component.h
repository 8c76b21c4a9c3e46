// Turns the turret of a building's sub-view to the target, and plays the clips "Idle", "Arm",
// "Cast" and "Attack".
#pragma once

#include "view/buildings/building_aspect.h"
#include "view/entities/turret_aim.h"

namespace vorn {

class TurretViewComponent : public BuildingAspect {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnInit() override;
  void OnLateFrame() override;

  bool ShouldFreeze() const;
  void Freeze();
  void BeginIdle();

  TurretAim aim_;
  bool armed_ = false;
};

}  // namespace vorn
