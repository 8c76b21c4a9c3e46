// Shows a shot from muzzle to hit: the flash where it leaves its shooter's model, the flight of its
// own model, and the effect where it ends.
#pragma once

#include <cstdint>
#include <memory>

#include "records/forward.h"
#include "view/entities/view_component.h"
#include "view/projectiles/projectile_path.h"

namespace vorn {

class EntityProjectile;

class ProjectileViewComponent : public ViewComponent {
 private:
  void OnInit() override;
  void OnUpdate() override;
  void OnRelease() override { path_.reset(); }

  void UpdateTravelTarget(Vector3 position);
  std::unique_ptr<ProjectilePath> CreateProjectilePath() const;
  float HeightForDistance(float height) const;
  void ShowHit();

  const EntityProjectile* projectile_ = nullptr;
  Vector3 spawnPosition_, targetPosition_;  // in view space
  std::unique_ptr<ProjectilePath> path_;
  float flownSeconds_ = 0;  // up to that tick
  uint32_t lastTick_ = 0;
};

}  // namespace vorn
