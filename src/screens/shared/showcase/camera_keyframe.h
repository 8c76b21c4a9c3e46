// A pose between which a stage's camera is moved. The stage's template marks each with a camera
// beside the live one:
//
//   central_ = CameraKeyframe::Capture(*centralCamera_);
//   central_->SetOn(*mainCamera_, CameraKeyframe::kTweenSeconds);
#pragma once

#include "foundation/math/quaternion.h"

namespace vorn {

class Camera;

struct CameraKeyframe {
  static constexpr float kTweenSeconds = 0.5f;  // how long screens let such a move take

  static CameraKeyframe Capture(Camera& marker);  // and switches it off

  // At once, or over so many seconds. A RandomMotion rests meanwhile, and then drifts about there.
  void SetOn(Camera& camera, float seconds = 0) const;
  static bool IsMoving(const Camera& camera);  // from one to another

  Quaternion rotation;  // in its parent's space
  Vector3 position;     // in the world
  float fieldOfView = 60;
};

}  // namespace vorn
