// On a camera: in a window narrower than the one that it was set up for, it sees as much from side
// to side as there, and more above and below. What stood in the lower third stays there.
#pragma once

#include "engine/scene/component.h"
#include "foundation/math/quaternion.h"

namespace vorn {

class Camera;

class KeepsWidth : public Component {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnEnabled() override { OnLateFrame(); }
  void OnLateFrame() override;

  float aspect_ = 16.0f / 9;  // width by height
  Handle<Camera> camera_;
  float fieldOfView_ = 0;  // in that window
  Quaternion rotation_;    // likewise
};

}  // namespace vorn
