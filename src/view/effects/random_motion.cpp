/*
 * Moves an object by an offset and a tilt that are kept apart from its rest pose. Each Step either
 * drifts or, while a countdown runs, comes to rest, and then writes rest pose plus offset and
 * tilt. Whatever else sets the local pose meanwhile is overwritten.
 */
#include "view/effects/random_motion.h"

#include <cmath>

#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "foundation/math/smooth_damp.h"

namespace vorn {

REGISTER_COMPONENT(RandomMotion);

void RandomMotion::EnableMotion() {
  stopCountdown_ = 0;
  SetEnabled(true);
}

void RandomMotion::TakePose() {
  // An earlier rest is kept, so enabling it again in mid-drift goes on from where it is and
  // doesn't wander off.
  if (!rest_) rest_ = Pose{Object().LocalPosition(), Object().LocalRotation()};
  offset_ = Object().LocalPosition() - rest_->position;
  const auto [x, y, z] = EulerAngles(Inverse(rest_->rotation) * Object().LocalRotation());
  // Brings angles to between -180 and 180: 350 becomes -10, so the tilt eases back the short way.
  tilt_ = {std::remainder(x, 360.0f), std::remainder(y, 360.0f), std::remainder(z, 360.0f)};
}

void RandomMotion::OnFrame() {
  Step(SceneClock().DeltaTime());
}

void RandomMotion::Step(float seconds) {
  // Step can be called before the first enabling or after Reset, when there is no rest yet.
  if (!rest_) TakePose();
  stopCountdown_ > 0 ? ComeToRest(seconds) : Drift(seconds);
  Object().SetLocalPosition(rest_->position + offset_);
  Object().SetLocalRotation(rest_->rotation * Euler(tilt_));
}

void RandomMotion::Drift(float seconds) {
  const auto jitter = [](float most) { return Scene::Current().chance.Range(-most, most); };
  const auto [x, y, z] = accelerationJitterRange_;
  const Vector3 wanted = (targetOffsetPosition_ - offset_) * positionVelocityScale_ - velocity_;
  acceleration_ += Vector3{jitter(x), jitter(y), jitter(z)};
  // With 0.05 s of 0.25 the acceleration goes a fifth of the way to the wanted one. Longer frames
  // go all the way, and a time of 0 never divides.
  const float share = seconds < accelerationTime_ ? seconds / accelerationTime_ : 1;
  acceleration_ = ClampMagnitude(Lerp(acceleration_, wanted, share), maxAcceleration_);
  velocity_ += acceleration_ * seconds;
  offset_ += velocity_ * seconds;

  if (velocityRotationScale_ == 0) return;
  // Motion along x tilts about z, and along z about x. At a scale of -22, a speed of 0.5 along x
  // leans -11 degrees.
  const Vector3 lean = Vector3{velocity_.z, 0, velocity_.x} * velocityRotationScale_;
  tilt_ = SmoothDamp(tilt_, lean, tiltVelocity_, rotationSmoothTime_, seconds);
}

void RandomMotion::ComeToRest(float seconds) {
  // The time left is also the smoothing time, so it must be above 0, as Step makes sure.
  offset_ = SmoothDamp(offset_, Vector3(), velocity_, stopCountdown_, seconds);
  tilt_ = SmoothDamp(tilt_, Vector3(), tiltVelocity_, stopCountdown_, seconds);
  stopCountdown_ -= seconds;
  if (stopCountdown_ > 0) return;
  // Clears what smoothing leaves over. Step still writes the pose after this, so the object ends
  // exactly at rest.
  offset_ = velocity_ = tilt_ = tiltVelocity_ = {};
  SetEnabled(false);
}

void RandomMotion::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("targetOffsetPosition", targetOffsetPosition_);
  settings.Add("positionVelocityScale", positionVelocityScale_);
  settings.Add("maxAcceleration", maxAcceleration_);
  settings.Add("accelerationJitterRange", accelerationJitterRange_);
  settings.Add("accelerationTime", accelerationTime_);
  settings.Add("rotationSmoothTime", rotationSmoothTime_);
  settings.Add("velocityRotationScale", velocityRotationScale_);
}

}  // namespace vorn
