// Lets an object float: it drifts about near the pose that it had when this was first enabled, and
// leans into its motion.
#pragma once

#include <optional>

#include "engine/scene/scene_object.h"

namespace vorn {

class RandomMotion : public Component {
 public:
  void EnableMotion();
  // It eases back to rest over so many seconds, if that is more than 0, and then disables itself.
  void DisableMotion(float countdown) { stopCountdown_ = countdown; }
  void Reset() { rest_.reset(); }  // the pose at its next enabling is its new rest
  void Step(float seconds);        // what each frame does

  void Declare(Settings& settings) override;

 private:
  struct Pose {
    Vector3 position;
    Quaternion rotation;
  };

  void OnEnabled() override { TakePose(); }
  void OnFrame() override;
  void TakePose();
  void Drift(float seconds);
  void ComeToRest(float seconds);

  Vector3 targetOffsetPosition_{0, -1, 0};  // from its rest: where it drifts to
  float positionVelocityScale_ = 0.5f;      // [1/s] its speed for each unit from there
  float maxAcceleration_ = 1;
  Vector3 accelerationJitterRange_{0.2f, 0.1f, 0.15f};  // either way, in each frame
  float accelerationTime_ = 0.25f;                      // [s]
  float rotationSmoothTime_ = 0.25f;                    // [s]
  float velocityRotationScale_ = -22;                   // [degrees] for each unit of speed

  std::optional<Pose> rest_;  // in its parent's space
  Vector3 offset_, velocity_, acceleration_;
  Vector3 tilt_, tiltVelocity_;  // [degrees]
  float stopCountdown_ = 0;      // [s]
};

}  // namespace vorn
