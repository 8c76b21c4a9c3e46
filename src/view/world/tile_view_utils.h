// Between the three spaces. The simulation's has x and y on the ground and z up; the view's has x
// and z on the ground and y up; a screen point is in pixels from the bottom left.
#pragma once

#include "engine/tweens/tween.h"
#include "foundation/math/vector2.h"
#include "foundation/math/vector3.h"

namespace vorn {
class Camera;
}

namespace vorn::TileViewUtils {

inline Vector3 ModelToView(Vector3 model) {
  return SwapYZ(model);
}

Camera* WorldCamera();  // that of the current world view; may be null

// ---- From the world to the interface. Without a camera the point stays, and is shown ----
// The Position() at which a widget covers that point. It keeps its own depth.
Vector3 UIPositionFromView(const Camera* camera, Vector3 viewPosition, const SceneObject& widget);
inline Vector3 UIPositionFromWorldView(Vector3 viewPosition, const SceneObject& widget) {
  return UIPositionFromView(WorldCamera(), viewPosition, widget);
}
// Whether it lies in front of the camera.
bool ShouldShowPositionOnUI(const Camera* camera, Vector3 viewPosition);
inline bool ShouldShowPositionOnUI(Vector3 viewPosition) {
  return ShouldShowPositionOnUI(WorldCamera(), viewPosition);
}

// ---- From the screen to the ground, in the simulation's space ----
// `heightOffset` picks the point that much nearer to the camera, along the line of sight.
Vector3 GetGroundPointFromScreen(const Camera& camera, Vector2 screenPoint, float heightOffset = 0);
Vector3 GetGroundPointFromScreenCenter(const Camera& camera);

// Swells to `scale` times its size in `seconds`, and springs back. It ends the bounce before.
struct Bounce {
  Tween swell, settle;
};
Bounce DoBounceAnimation(SceneObject& object, const Bounce& previous, float scale, float seconds,
                         float originalScale);

}  // namespace vorn::TileViewUtils
