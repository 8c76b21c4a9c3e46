// The views of what has a turret. That of a building turns its sub-view's turret to the target and
// plays the clips "Idle", "Arm", "Cast" and "Attack"; that of a troop only turns one.
#pragma once

#include "view/buildings/building_aspect.h"
#include "view/buildings/defences/turret_aim.h"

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

class TurretViewComponentBot : public ViewComponent {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnLateFrame() override;

  TurretAim aim_;
  Handle<SceneObject> turret_;
};

}  // namespace vorn
