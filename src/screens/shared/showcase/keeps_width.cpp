#include "screens/shared/showcase/keeps_width.h"

#include <cmath>

#include "engine/drawing/cameras/camera.h"
#include "engine/scene/scene_object.h"
#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"

namespace vorn {

void KeepsWidth::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("aspect", aspect_);
}

void KeepsWidth::OnLateFrame() {
  auto* camera = Object().Get<Camera>();
  if (!camera) return;
  camera->projection.reset();
  const float aspect = camera->Aspect();
  if (aspect <= 0 || aspect >= aspect_) return;

  // On the near plane, half of what it sees.
  const float usualHeight = camera->near * std::tan(camera->fieldOfView / 2 / kDegreesInRadian);
  const float width = usualHeight * aspect_, height = width / aspect;
  constexpr float kStaysInPlace = -0.4f;  // of the height, from the middle: where troops have feet
  const float middle = -kStaysInPlace * (height - usualHeight);
  camera->projection =
      Matrix4::Frustum(-width, width, middle - height, middle + height, camera->near, camera->far);
}

REGISTER_COMPONENT(KeepsWidth);

}  // namespace vorn
