/*
 * Four independent components that move their own object in each frame by the scene's clock.
 * ConstantRotater adds to whatever rotation the object has, and RandomRotater adds to an angle of
 * its own. The other two compute their pose afresh from the time, so they gather no error.
 */
#include "view/effects/ambient_motion.h"

#include <cmath>

#include "engine/scene/scene.h"
#include "engine/templates/settings.h"

namespace vorn {

// ---- ConstantRotater ----

REGISTER_COMPONENT(ConstantRotater);

// The new turn stands on the left of the product, which makes its axes the world's; on the right
// they would be the object's own.
void ConstantRotater::OnFrame() {
  // Thousands of products would let the rotation drift from its length of 1.
  const Quaternion turned = Euler(delta_ * SceneClock().DeltaTime()) * Object().Rotation();
  const float length = std::sqrt(Dot(turned, turned));
  Object().SetRotation(
      {turned.x / length, turned.y / length, turned.z / length, turned.w / length});
}

void ConstantRotater::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("delta", delta_);
}

// ---- RandomRotater ----

REGISTER_COMPONENT(RandomRotater);

void RandomRotater::OnFrame() {
  // Wrapping keeps the angle small enough for a float to take tiny steps: 359.9 + 0.3 becomes 0.2.
  angle_ = std::fmod(angle_ + speed_ * SceneClock().DeltaTime(), 360.0f);
  // This replaces the local rotation, so one set in the template is lost.
  Object().SetLocalRotation(AngleAxis(angle_, axis_));
}

void RandomRotater::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("axis", axis_);
  settings.Add("speed", speed_);
}

// ---- RandomRotaterFull ----

REGISTER_COMPONENT(RandomRotaterFull);

void RandomRotaterFull::OnFirstFrame() {
  // Drawn once for each object, so that copies of one template do not swing together.
  const auto draw = [](float most) { return Scene::Current().chance.Range(-most, most); };
  phases_ = {draw(amplitudes_.x), draw(amplitudes_.y), draw(amplitudes_.z)};
}

void RandomRotaterFull::OnFrame() {
  const auto swing = [](float phase) {
    return static_cast<float>(std::sin(SceneClock().Time() + phase));
  };
  const Vector3 swings{swing(phases_.x), swing(phases_.y), swing(phases_.z)};
  Object().SetLocalRotation(Euler(Scaled(swings, amplitudes_)));
}

void RandomRotaterFull::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("amplitudes", amplitudes_);
}

// ---- VFXTrailExample ----

REGISTER_COMPONENT(VFXTrailExample);

void VFXTrailExample::OnFrame() {
  // The angle stays a double until its sine and cosine are taken, as a float would grow coarse
  // when the clock has run for long.
  const double angle = SceneClock().Time() * timeMult_;
  const Vector3 way{static_cast<float>(std::sin(angle)), 0, static_cast<float>(std::cos(angle))};
  Object().SetLocalPosition(middle_ + way * mult_);
}

void VFXTrailExample::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("mult", mult_);
  settings.Add("timeMult", timeMult_);
}

}  // namespace vorn
