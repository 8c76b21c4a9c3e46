// Small components for objects that are placed with an eye to a camera.
#pragma once

#include "engine/drawing/cameras/camera.h"

namespace vorn {

// Keeps its object turned the way the world's camera looks, or else the main one.
class FaceToWorldCamera : public Component {
 private:
  void OnLateFrame() override;
};

// Its object is drawn nearer to the main camera than it is, so that what it stands in doesn't cut
// it. For all else it stays where it is.
class MoveTowardCamera : public Component {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnLateFrame() override;
  void OnDisabled() override;

  float offset_ = 0;  // [tiles]
  Handle<Camera> camera_;
  Subscription beforeDrawing_, afterDrawing_;
  Vector3 truePosition_;
};

}  // namespace vorn
