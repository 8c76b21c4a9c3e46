/*
 * Places a ready-made studio around a model and moves its camera back just far enough for a given
 * box to fill the picture, with the floor below it.
 */
#include "look/studio.h"

#include <algorithm>
#include <cmath>

#include "engine/assets/assets.h"
#include "engine/drawing/cameras/camera.h"
#include "engine/scene/scene.h"
#include "engine/templates/object_template.h"

namespace vorn {

Studio::Studio(float turnDegrees)
    : root_(Service<Assets>().Load<ObjectTemplate>("scenes/parts/studio").Instantiate()) {
  // Turning the studio by minus the angle looks the same as turning the model by the angle.
  root_.SetLocalRotation(Euler(0, -turnDegrees, 0));
}

void Studio::Frame(BoundingBox bounds) {
  if (bounds.IsEmpty()) bounds = BoundingBox::Around({}, {1, 1, 1});
  Camera& camera = *root_.GetInChildren<Camera>();
  const Quaternion rotation = camera.Object().Rotation();
  const float upSlope = std::tan(camera.fieldOfView / 2 / kDegreesInRadian);
  float distance = 1;
  // In the camera's own axes, each corner asks for a distance at which it still fits across and
  // up, and the largest wins. At a slope of 0.5, a corner at y 2 and z 1 asks for 2 / 0.5 - 1 = 3,
  // the nearer one at z -1 for 5.
  for (int corner = 0; corner < 8; ++corner) {
    const Vector3 signs{corner & 1 ? 1.f : -1.f, corner & 2 ? 1.f : -1.f, corner & 4 ? 1.f : -1.f};
    const auto [x, y, z] = Inverse(rotation) * Scaled(bounds.Size() / 2, signs);
    distance =
        std::max(distance, std::max(std::abs(x) / camera.Aspect(), std::abs(y)) / upSlope - z);
  }
  constexpr float kMargin = 1.05f;
  camera.Object().SetPosition(bounds.Center() - camera.Object().Forward() * distance * kMargin);
  camera.near = distance / 10;
  camera.far = distance * 4;

  constexpr float kGap = 0.01f;  // for what lies flat on the ground
  SceneObject& floor = *root_.FindChild("floor");
  floor.SetPosition({0, std::min(bounds.min.y, 0.0f) - kGap, 0});
  floor.SetRotation({});  // its cells are the tiles
}

}  // namespace vorn
