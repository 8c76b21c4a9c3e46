// The sun, the floor and the camera for a model that brings none.
#pragma once

#include "engine/scene/scene_object.h"
#include "foundation/math/geometry.h"

namespace vorn {

class Studio {
 public:
  explicit Studio(float turnDegrees);

  // So that all of this is in the picture.
  void Frame(BoundingBox bounds);

 private:
  SceneObject& root_;
};

}  // namespace vorn
