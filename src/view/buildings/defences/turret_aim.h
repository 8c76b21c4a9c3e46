// How a turret turns to its entity's target, be it a building's or a troop's.
#pragma once

#include <optional>

#include "foundation/math/vector3.h"

namespace vorn {

class SceneObject;
class Settings;
class TileEntity;

struct TurretAim {
  // In the view's space. Empty without a living target.
  static std::optional<Vector3> TargetOf(const TileEntity& entity);
  static Vector3 RestingTargetOf(const TileEntity& entity);  // a point for when it has none

  void Turn(SceneObject& turret, const TileEntity& entity, Vector3 target) const;  // for one frame
  void Declare(Settings& settings);

  // [degrees] for a turret that isn't drawn looking along z.
  float rotationOffsetY = 0;
  float rotationOffsetZ = 0;
};

}  // namespace vorn
