/*
 * Records a marker camera's pose and later moves the live camera there with three tweens of equal
 * length and easing, for rotation, field of view and position. IsMoving watches the position tween
 * on behalf of all three.
 */
#include "screens/shared/showcase/camera_keyframe.h"

#include "engine/drawing/cameras/camera.h"
#include "engine/tweens/tweeners.h"
#include "view/effects/random_motion.h"

namespace vorn {

CameraKeyframe CameraKeyframe::Capture(Camera& marker) {
  SceneObject& object = marker.Object();
  object.SetActive(false);
  return {object.LocalRotation(), object.Position(), marker.fieldOfView};
}

void CameraKeyframe::SetOn(Camera& camera, float seconds) const {
  SceneObject& object = camera.Object();
  auto* motion = object.Get<RandomMotion>();
  // The drift is stopped and reset before the tweens begin, so that it doesn't move the camera
  // against them.
  if (motion) {
    motion->SetEnabled(false);
    motion->Reset();
  }
  const Vector3 local =
      object.Parent() ? object.Parent()->WorldToLocal().TransformPoint(position) : position;
  TweenRotationQuat::Begin(object, seconds, rotation, Ease::kInOutSine);
  TweenFieldOfView::Begin(object, seconds, fieldOfView, Ease::kInOutSine);
  TweenPosition& way = TweenPosition::Begin(object, seconds, local, Ease::kInOutSine);
  if (!motion) return;
  if (seconds <= 0) return motion->EnableMotion();
  // The handle is checked because the component may be gone by the time the tween ends.
  way.whenFinished = [drift = Handle(motion)] {
    if (drift) drift->EnableMotion();
  };
}

bool CameraKeyframe::IsMoving(const Camera& camera) {
  const auto* way = camera.Object().Get<TweenPosition>();
  return way && way->IsEnabled();
}

}  // namespace vorn
