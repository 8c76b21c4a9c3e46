// Throws a minion from the one who made it to its place, and then leaves it to its troop view.
#pragma once

#include <optional>

#include "view/entities/view_component.h"
#include "view/projectiles/projectile_path.h"

namespace vorn {

class MinionViewComponent : public ViewComponent {
 private:
  void OnInit() override;
  void OnUpdate() override;
  void OnKilled() override { EndFlight(); }
  void EndFlight();

  std::optional<ProjectilePathParabolic> path_;  // while it flies
  float travelSeconds_ = 0;
  float flownSeconds_ = 0;
  bool isLanding_ = false;
};

}  // namespace vorn
