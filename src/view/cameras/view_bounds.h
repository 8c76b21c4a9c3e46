// A rectangle that a camera's view must not pass. It stands in the frame of the pose that the
// camera was made with, so that from any height the same ground can be reached.
#pragma once

#include "foundation/math/geometry.h"
#include "foundation/math/vector2.h"

namespace vorn {

class Camera;

struct ViewBounds {
  // How far the camera must move, along the ground or to its side. Where the view is the larger,
  // the near edge and the left one win.
  Vector3 VerticalCorrection(const Camera& camera) const;
  Vector3 HorizontalCorrection(const Camera& camera) const;

  Matrix4 frame;  // x right, y up, z forward
  Vector3 center;
  Vector3 extents;                 // half its size
  Vector3 minExtents, maxExtents;  // which the player's zooming blends, from low to high
};

// From the camera through a point of its viewport.
Ray ViewportRay(const Camera& camera, Vector2 viewport);
// Where its whole line meets the plane: negative behind its origin, and 0 if it never does.
float DistanceAlong(const Ray& ray, const Plane& plane);
Vector3 FlatForward(const Camera& camera);

}  // namespace vorn
