// Turns the turret of one of a troop's forms to its target, in worlds where there is fighting.
#pragma once

#include "view/entities/turret_aim.h"
#include "view/entities/view_component.h"

namespace vorn {

class TurretViewComponentBot : public ViewComponent {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnLateFrame() override;

  Handle<SceneObject> turret_;
  TurretAim aim_;
};

}  // namespace vorn
