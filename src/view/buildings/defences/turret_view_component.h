// Turns the turret of a building's sub-view to the target, and plays the clips "Idle", "Arm",
// "Cast" and "Attack".
#pragma once

#include "view/buildings/building_aspect.h"

namespace vorn {

class TurretViewComponent : public BuildingAspect {
 private:
  void OnInit() override;
  void OnLateFrame() override;

  bool ShouldFreeze() const;
  void Freeze();
  void BeginIdle();

  bool armed_ = false;
};

}  // namespace vorn
