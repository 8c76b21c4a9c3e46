/*
 * Turns drags, pinches and wheel notches into an orbit of the camera about a point on the target.
 * Setup only records what to look at and how far away; the first input calls TakeOver, which reads
 * the orbit's angles and distance from the camera's present pose. Drags then set speeds and
 * zooming sets a wanted distance, while OnFrame alone moves the camera, through Turn and then
 * Orbit. A move between keyframes ends the orbit until the next input.
 */
#include "screens/shared/showcase/view_rotater.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "config/features/game_features.h"
#include "engine/drawing/cameras/camera.h"
#include "engine/drawing/renderers/skinned_renderer.h"
#include "engine/drawing/screen.h"
#include "engine/scene/scene.h"
#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "engine/tweens/ease.h"
#include "foundation/math/smooth_damp.h"
#include "screens/shared/showcase/camera_keyframe.h"
#include "session/client.h"
#include "view/effects/random_motion.h"

namespace vorn {
namespace {

constexpr float kZoomOfNotch = 0.9f;

// How fast the fingers that moved last do so, on average [screen heights/s].
Vector2 DragVelocity() {
  // Fingers that did not take part in the latest change are left out, so that a resting one
  // doesn't slow the drag. Movements and times are both summed, which gives the average: two
  // fingers that each move 30 pixels in 0.1 s make 60 / 0.2 = 300 pixels/s.
  double latest = 0;
  for (const Touch& touch : Service<Input>().Touches()) latest = std::max(latest, touch.changedAt);
  Vector2 movement;
  float seconds = 0;
  for (const Touch& touch : Service<Input>().Touches()) {
    if (touch.changedAt < latest) continue;
    movement = movement + touch.movement;
    seconds += touch.deltaSeconds;
  }
  const float height = Service<Screen>().Size().y;
  return seconds > 0 ? movement / (height * seconds) : Vector2();
}

}  // namespace

// ---- Settings ----

void ViewRotaterFocusPoint::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("focus", focus_);
}

void ViewRotater::Declare(Settings& settings) {
  Control::Declare(settings);
  settings.Add("aside", aside_);
}

OrbitDistances OrbitDistances::ForTroops() {
  const GameFeatures& tunables = Tunables();
  return {tunables.TeamScreen_InitialTargetDistance, tunables.TeamScreen_minTargetDistance,
          tunables.TeamScreen_maxTargetDistance};
}

OrbitDistances OrbitDistances::ForCombiners() {
  const GameFeatures& tunables = Tunables();
  return {tunables.TeamScreen_combinerInitialTargetDistance,
          tunables.TeamScreen_combinerMinTargetDistance,
          tunables.TeamScreen_combinerMaxTargetDistance};
}

void ViewRotater::Setup(Camera& camera, SceneObject& target, const OrbitDistances& distances,
                        bool captureDistance) {
  camera_ = &camera;
  target_ = &target;
  distances_ = distances;
  isOrbiting_ = false;
  // Must come before the distance is measured, since FocusPoint reads focus_. A captured distance
  // isn't clamped here; the first Zoom does that.
  FindFocus();
  targetDistance_ = captureDistance ? Distance(camera.Object().Position(), FocusPoint())
                                    : std::clamp(distances.initial, distances.min, distances.max);
}

// ---- What it looks at ----

// A model is turned about its own axis, whatever it holds out in one hand.
void ViewRotater::FindFocus() {
  // A focus point set by hand wins, then a skinned mesh, then any mesh.
  searchesFocus_ = false;
  if (auto* point = target_->GetInChildren<ViewRotaterFocusPoint>()) {
    focus_ = &point->Focus();
    focusOffset_ = {};
    return;
  }
  const MeshRenderer* model = target_->GetInChildren<SkinnedRenderer>();
  if (!model) model = target_->GetInChildren<MeshRenderer>();
  const BoundingBox bounds = model ? BoundsOfSubtree(model->Object()) : BoundingBox();
  // Empty bounds mean that there is no mesh to measure yet. The target itself then serves, with
  // kViewUp as the offset, and OnFrame searches again until a mesh turns up.
  searchesFocus_ = bounds.IsEmpty();
  focus_ = searchesFocus_ ? target_.Get() : &model->Object();
  focusOffset_ = kViewUp;
  // Only the height comes from the mesh's middle, so an outstretched weapon doesn't pull the axis
  // sideways.
  if (!searchesFocus_) focusOffset_.y = focus_->WorldToLocal().TransformPoint(bounds.Center()).y;
}

Vector3 ViewRotater::FocusPoint() const {
  return focus_->LocalToWorld().TransformPoint(focusOffset_);
}

// ---- What the player does ----

void ViewRotater::OnDragStart() {
  TakeOver();
  dragStarted.Raise();
}

void ViewRotater::OnDrag(Vector2 /*movement*/) {
  const Vector2 velocity = DragVelocity();
  // A finger at rest leaves the speeds alone, and Turn wears them off.
  if (velocity == Vector2()) return;
  const GameFeatures& tunables = Tunables();
  const float share = tunables.TeamScreen_angularVelocitySpringFactor;
  // The settings' X and Y name the axis turned about, so the vertical movement takes the X speed.
  // The Lerp evens out jerky input, since each call goes only a share of the way to the finger's
  // speed.
  pitchSpeed_ = Lerp(pitchSpeed_, velocity.y * tunables.TeamScreen_angleTouchSpeedX, share);
  yawSpeed_ = Lerp(yawSpeed_, velocity.x * tunables.TeamScreen_angleTouchSpeedY, share);
}

void ViewRotater::OnWheel(float notches) {
  // Notches multiply: two give 0.9 * 0.9 = 0.81 of the distance, and one the other way about 1.11.
  Zoom(std::pow(kZoomOfNotch, notches));
}

void ViewRotater::Pinch() {
  const std::vector<Touch>& touches = Service<Input>().Touches();
  if (touches.size() < 2) return;
  const Vector2 span = touches[1].position - touches[0].position;
  // Taking away the fingers' relative movement gives the span before it. If they go from 180 to
  // 200 pixels apart, the factor is 0.9 and the camera comes closer.
  const Vector2 before = span - (touches[1].movement - touches[0].movement);
  // Equal spans are skipped because Zoom would take over the camera even with a factor of 1, and a
  // span of zero can't be divided by.
  if (span != before && span != Vector2()) Zoom(Magnitude(before) / Magnitude(span));
}

void ViewRotater::Zoom(float factor) {
  TakeOver();
  targetDistance_ = std::clamp(targetDistance_ * factor, distances_.min, distances_.max);
}

// ---- The camera's way ----

void ViewRotater::TakeOver() {
  // Does nothing during an orbit, so each input may call it without restarting the blend.
  if (isOrbiting_ || !camera_ || !target_) return;
  isOrbiting_ = true;
  FindFocus();
  SceneObject& eye = camera_->Object();
  // The random motion is switched off because Orbit sets the same object's pose in each frame.
  if (auto* drift = eye.Get<RandomMotion>()) drift->SetEnabled(false);
  from_ = {eye.Position(), eye.Rotation()};
  orbitingSeconds_ = 0;
  centre_ = FocusPoint();
  centreVelocity_ = {};
  const Vector3 way = centre_ - from_.position;
  distance_ = Magnitude(way);
  const Vector3 angles = EulerAngles(LookRotation(way));
  // Brings the angle into -180 to 180, so that 350 becomes -10 and can be compared with the limits
  // in Turn.
  pitch_ = std::remainder(angles.x, 360.0f);
  yaw_ = angles.y;
  pitchSpeed_ = yawSpeed_ = 0;
}

void ViewRotater::OnFrame() {
  if (!camera_ || !target_) return;
  // Checked before Pinch, so that two fingers on the screen can't take the camera over in the
  // middle of a move.
  if (CameraKeyframe::IsMoving(*camera_)) {
    isOrbiting_ = false;
    return;
  }
  Pinch();
  if (!isOrbiting_) return;
  // The focus is sought again when its object has gone or been hidden, as when the model is
  // exchanged.
  if (searchesFocus_ || !focus_ || !focus_->IsActiveInHierarchy()) FindFocus();
  const float seconds = SceneClock().DeltaTime();
  Turn(seconds);
  Orbit(seconds);
}

// The drag's speed wears off frame by frame. What is left sideways goes on for ever, slowly.
void ViewRotater::Turn(float seconds) {
  const GameFeatures& tunables = Tunables();
  const float decay = tunables.TeamScreen_angularVelocityFrameDecay;
  // The sine of the angle at which the camera would reach its minimum height. With the centre 1
  // unit above that height and a distance of 2, it is 0.5, so the pitch may not go below -30
  // degrees. The clamp keeps the arcsine defined when the camera can't reach that height at all.
  const float drop =
      std::clamp((centre_.y - tunables.TeamScreen_minimumCameraY) / distance_, -1.0f, 1.0f);
  const float lowest = std::max(tunables.TeamScreen_minAngleX, -std::asin(drop) * kDegreesInRadian);
  if (pitchSpeed_ != 0) {
    // The upper limit is raised to the lower one where they would cross, as std::clamp needs them
    // in order. A pitch without speed isn't clamped, so taking over doesn't jerk the camera into
    // the range.
    pitch_ = std::clamp(pitch_ + pitchSpeed_ * seconds, lowest,
                        std::max(lowest, tunables.TeamScreen_maxAngleX));
    pitchSpeed_ *= decay;
  }
  yaw_ += yawSpeed_ * seconds;
  const float drift = tunables.TeamScreen_automaticOrbitSpeed / kDegreesInRadian;
  // Catches the frame in which the decay would cross the drift speed and holds it there, with its
  // direction. With a drift of 1 and a decay of 0.9, 1.05 becomes 1 instead of 0.945, and then
  // stays 1. A turn that never reached the drift speed dies out.
  const bool slowsToDrift =
      drift > 0 && std::abs(yawSpeed_) >= drift && std::abs(yawSpeed_ * decay) < drift;
  yawSpeed_ = slowsToDrift ? std::copysign(drift, yawSpeed_) : yawSpeed_ * decay;
}

void ViewRotater::Orbit(float seconds) {
  constexpr float kZoomShare = 0.25f;  // of what is left, in each frame
  const GameFeatures& tunables = Tunables();
  // From 8 towards 4, for example, the distance goes to 7 and then to 6.25.
  distance_ = Lerp(distance_, targetDistance_, kZoomShare);
  centre_ = SmoothDamp(centre_, FocusPoint(), centreVelocity_,
                       tunables.TeamScreen_targetPositionDuration, seconds);
  Quaternion rotation = Euler(pitch_, yaw_, 0);
  // The step back and the step aside both grow with the distance, so the focus keeps its place in
  // the picture during a zoom.
  Vector3 position = centre_ + rotation * Vector3{aside_, 0, -1} * distance_;
  // Needed besides the limit in Turn, which uses the last frame's distance and holds only while
  // the pitch has speed.
  position.y = std::max(position.y, tunables.TeamScreen_minimumCameraY);

  orbitingSeconds_ += seconds;
  const float blend = tunables.TeamScreen_transitionInDuration;
  // The orbit is computed in full from the start and only blended with the old pose, so a drag
  // already counts during the transition. With a duration of 0 the branch is skipped, and with it
  // the division.
  if (orbitingSeconds_ < blend) {
    const float share = Eased(Ease::kInOutQuad, orbitingSeconds_ / blend);
    position = Lerp(from_.position, position, share);
    rotation = Slerp(from_.rotation, rotation, share);
  }
  camera_->Object().SetPosition(position);
  camera_->Object().SetRotation(rotation);
}

REGISTER_COMPONENT(ViewRotaterFocusPoint);
REGISTER_COMPONENT(ViewRotater);

}  // namespace vorn
