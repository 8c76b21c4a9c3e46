/*
 * Converts points between the world, the screen and the interface by way of a camera, and plays a
 * bounce made of two chained tweens. The functions towards the interface accept a null camera;
 * those that cast a ray to the ground need a real one.
 */
#include "view/world/tile_view_utils.h"

#include "engine/drawing/cameras/camera.h"
#include "engine/drawing/screen.h"
#include "engine/widgets/ui_root.h"
#include "view/world/world_view.h"

namespace vorn::TileViewUtils {

Camera* WorldCamera() {
  const WorldView* view = WorldView::Current();
  return view ? view->EngineCamera() : nullptr;
}

Vector3 UIPositionFromView(const Camera* camera, Vector3 viewPosition, const SceneObject& widget) {
  const UiRoot* root = UiRoot::Of(widget);
  if (!camera || !root) return viewPosition;
  const Vector3 pixels = camera->WorldToScreen(viewPosition);
  const Vector2 local = root->FromScreen({pixels.x, pixels.y}, root->Object());
  const Vector3 position = root->Object().LocalToWorld().TransformPoint({local.x, local.y, 0});
  return {position.x, position.y, widget.Position().z};
}

bool ShouldShowPositionOnUI(const Camera* camera, Vector3 viewPosition) {
  // Only z tells that a point is behind the camera: its projected x and y can still fall within
  // the screen.
  return !camera || camera->WorldToScreen(viewPosition).z > 0;
}

Vector3 GetGroundPointFromScreen(const Camera& camera, Vector2 screenPoint, float heightOffset) {
  const Ray ray = camera.RayThrough(screenPoint);
  // With a hit at distance 50 and an offset of 3 it takes the point at 47. A ray that misses the
  // ground counts as distance 0.
  const Vector3 point = ray.At(Plane{kViewUp}.Hit(ray).value_or(0) - heightOffset);
  return {point.x, point.z, 0};
}

Vector3 GetGroundPointFromScreenCenter(const Camera& camera) {
  return GetGroundPointFromScreen(camera, Service<Screen>().Size() * 0.5f);
}

Bounce DoBounceAnimation(SceneObject& object, const Bounce& previous, float scale, float seconds,
                         float originalScale) {
  // Both have to end, or an old tween would go on writing the scale against the new ones.
  previous.swell.Kill();
  previous.settle.Kill();
  const auto scaleTo = [&](float size, float over) {
    return TweenTo(object, &SceneObject::LocalScale, &SceneObject::SetLocalScale,
                   {size, size, size}, over)
        .With(Ease::kOutBack);
  };
  const Tween swell = scaleTo(originalScale * scale, seconds);
  // From a size of 2, with a scale of 1.2 and 0.2 seconds, it swells to 2.4 and then returns to 2
  // in 0.3 seconds.
  const Tween settle =
      scaleTo(originalScale, seconds * 1.5f).After(swell).OnComplete([&object, originalScale] {
        object.SetLocalScale({originalScale, originalScale, originalScale});
      });
  return {swell, settle};
}

}  // namespace vorn::TileViewUtils
