/*
 * Follows a scene object: each late frame projects its position plus an offset onto the interface,
 * then scales the piece by the camera's height or field of view. It needs a current isometric
 * camera, and without one it stays as it was.
 */
#include "view/anchors/transform_tracking_ui.h"

#include "config/access/config.h"
#include "engine/drawing/cameras/camera.h"
#include "engine/templates/settings.h"
#include "view/cameras/iso_camera.h"
#include "view/world/tile_view_utils.h"

namespace vorn {

void TransformTrackingUI::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("offset", offset);
  settings.Add("zoomScaleFactor", zoomScaleFactor_);
  settings.Add("heightScaleFactor", heightScaleFactor_);
}

void TransformTrackingUI::Track(SceneObject& target) {
  target_ = &target;
  isTracking_ = inViewablePosition_ = true;
}

void TransformTrackingUI::OnLateFrame() {
  SceneObject& object = Object();
  // Before Track an empty target just means waiting; after it, the target is gone and the piece
  // goes too.
  if (!target_) return isTracking_ ? object.Destroy() : void();
  const IsoCamera* iso = IsoCamera::Current();
  const Camera* camera = iso ? iso->theCamera.Get() : nullptr;
  if (!camera) return;

  const Vector3 point = target_->Position() + offset;
  object.SetPosition(TileViewUtils::UIPositionFromView(camera, point, object));
  // The height goes before the zoom if both are set. A factor of 30 with the camera at 60 gives
  // half size; with both at 0 the scale is left alone.
  if (heightScaleFactor_ != 0 && iso->CameraHeight() > 0) {
    object.SetLocalScale(Vector3{1, 1, 1} * (heightScaleFactor_ / iso->CameraHeight()));
  } else if (zoomScaleFactor_ != 0) {
    object.SetLocalScale(Vector3{1, 1, 1} * (zoomScaleFactor_ / camera->fieldOfView));
  }
  // With the feature off, the flag keeps the true that Track gave it.
  if (Config::IsFeatureEnabled(ClientFeatureType::HideWorldOverlaysBehindCamera)) {
    inViewablePosition_ = TileViewUtils::ShouldShowPositionOnUI(camera, point);
  }
}

REGISTER_COMPONENT(TransformTrackingUI);

}  // namespace vorn
