/*
 * Places objects by the camera in the late frame: one component takes on the camera's direction,
 * the other shifts its object between the camera's beforeDrawing and afterDrawing events.
 */
#include "view/cameras/camera_facing.h"

#include "engine/scene/scene_object.h"
#include "engine/templates/settings.h"
#include "view/world/tile_view_utils.h"

namespace vorn {

REGISTER_COMPONENT(FaceToWorldCamera);
REGISTER_COMPONENT(MoveTowardCamera);

void FaceToWorldCamera::OnLateFrame() {
  const Camera* camera = TileViewUtils::WorldCamera();
  if (!camera) camera = Camera::Main();
  if (camera) Object().SetRotation(LookRotation(camera->Object().Forward()));
}

void MoveTowardCamera::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("offset", offset_);
}

void MoveTowardCamera::OnLateFrame() {
  // The subscriptions are kept while their camera is still the main one and enabled; otherwise
  // they are dropped and made anew on the present main camera.
  if (camera_ && camera_->isMain && camera_->IsActiveAndEnabled()) return;
  OnDisabled();
  camera_ = Camera::Main();
  if (!camera_) return;
  beforeDrawing_ = camera_->beforeDrawing.Subscribe([this] {
    truePosition_ = Object().LocalPosition();
    const Vector3 from = Object().Position();
    // With an offset of 2, an object 10 away from the camera is drawn 8 away.
    Object().SetPosition(from + Normalized(camera_->Object().Position() - from) * offset_);
  });
  afterDrawing_ =
      camera_->afterDrawing.Subscribe([this] { Object().SetLocalPosition(truePosition_); });
}

void MoveTowardCamera::OnDisabled() {
  camera_ = nullptr;
  beforeDrawing_.Reset();
  afterDrawing_.Reset();
}

}  // namespace vorn
