/*
 * Turns a shake's scale into two factors on the tunables' shake for a falling building, and hands
 * the result to the camera of the current world view, if there is one.
 */
#include "view/cameras/camera_shakes.h"

#include "session/client.h"
#include "view/cameras/iso_camera.h"
#include "view/world/world_view.h"

namespace vorn {

void ShakeWorldCamera(config::ScreenShakeScale scale) {
  using enum config::ScreenShakeScale;
  if (scale == NoScreenShake) return;
  if (scale == MidShake) return ShakeWorldCamera(2.5f, 2.5f);
  if (scale == HighShake) return ShakeWorldCamera(8, 3);
  ShakeWorldCamera(1, 1);
}

void ShakeWorldCamera(float intensityFactor, float timeFactor) {
  const float intensity = Tunables().Battle_BuildingDestroyShakeIntensity * intensityFactor;
  const float seconds = Tunables().Battle_BuildingDestroyShakeTime * timeFactor;
  const WorldView* view = WorldView::Current();
  // The time must be above zero because Shake divides the intensity by it to get the decay.
  if (intensity > 0 && seconds > 0 && view && view->camera) view->camera->Shake(intensity, seconds);
}

}  // namespace vorn
