/*
 * Moves the camera between the player's pose and a mode's own. Two fields hold the state: target_
 * is null while the mode is idle, and returnSecondsLeft_ is above 0 on the way back. Step either
 * follows or returns accordingly.
 */
#include "view/cameras/special_camera.h"

#include "engine/scene/scene.h"

namespace vorn {

void SpecialCamera::StartFollowingEntity(const TileEntity& entity) {
  // Noting the pose again in mid-run would make the camera return to a place where the mode itself
  // had put it.
  if (!IsRunning()) original_ = CameraPose();
  target_ = &entity;
  returnSecondsLeft_ = 0;
}

void SpecialCamera::StopFollowingEntity(const TileEntity& entity, bool immediate) {
  if (&entity == target_) CancelCamera(immediate);
}

void SpecialCamera::CancelCamera(bool immediate) {
  if (!IsRunning()) return;
  final_ = CameraPose();
  // A return duration of 0 works like an immediate cancel, so DoReturn is not entered with it as a
  // divisor.
  returnSecondsLeft_ = immediate ? 0 : GetReturnDuration();
  if (!IsReturning()) RevertCameraImmediately();
}

void SpecialCamera::Step() {
  IsReturning() ? DoReturn() : DoCameraLogic();
}

void SpecialCamera::DoReturn() {
  returnSecondsLeft_ -= SceneClock().DeltaTime();
  if (!IsReturning()) return RevertCameraImmediately();
  const float left = returnSecondsLeft_ / GetReturnDuration();
  // Eases at both ends: with 0.75 of the time left, 0.75 * 0.75 * (3 - 1.5) gives 0.84 of the way
  // still to go.
  const float away = left * left * (3 - 2 * left);
  SetCameraPose({Lerp(original_.position, final_.position, away),
                 Slerp(original_.rotation, final_.rotation, away),
                 Lerp(original_.fieldOfView, final_.fieldOfView, away)});
}

void SpecialCamera::RevertCameraImmediately() {
  SetCameraPose(original_);
  returnSecondsLeft_ = 0;
  target_ = nullptr;
  OnEnded();
}

SpecialCamera::Pose SpecialCamera::CameraPose() const {
  return {camera_->Object().Position(), camera_->Object().Rotation(), camera_->fieldOfView};
}

void SpecialCamera::SetCameraPose(const Pose& pose) const {
  camera_->Object().SetPosition(pose.position);
  camera_->Object().SetRotation(pose.rotation);
  camera_->fieldOfView = pose.fieldOfView;
}

}  // namespace vorn
