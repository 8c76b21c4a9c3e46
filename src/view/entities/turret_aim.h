// How the turret of a model turns to what it aims at: about the vertical only.
#pragma once

#include "engine/scene/component.h"
#include "foundation/math/vector3.h"

namespace vorn {

class Settings;

class TurretAim {
 public:
  void Declare(Settings& settings);
  // For a frame. `pace` [1/s] is the share of the way.
  void Turn(SceneObject& turret, Vector3 target, float pace) const;

 private:
  // [degrees] for a turret that wasn't built facing along z.
  float rotationOffsetY_ = 0;
  float rotationOffsetZ_ = 0;
};

}  // namespace vorn
