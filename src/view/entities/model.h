// Marks the root of every instance that a model factory hands out, be it an entity's model or an
// effect, pooled or not.
#pragma once

#include "engine/scene/scene_object.h"

namespace vorn {

// Back to its pool if it has one. Otherwise it is hidden now and destroyed at the frame's end.
void ReleaseOrDestroy(SceneObject& object);

class Model : public Component {
 public:
  void Release() { ReleaseOrDestroy(Object()); }
};

}  // namespace vorn
