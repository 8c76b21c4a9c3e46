// A piece of the interface that stays over a fixed point of the world.
#pragma once

#include "engine/scene/scene_object.h"

namespace vorn {

class Camera;

class SpotLightUI : public Component {
 public:
  // As that camera sees the point, or else the world view's.
  void Track(Vector3 worldPosition, Camera* camera = nullptr);

 private:
  void OnLateFrame() override;

  Vector3 worldPosition_;
  Handle<Camera> camera_;
};

}  // namespace vorn
