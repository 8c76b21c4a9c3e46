#include "view/cameras/view_bounds.h"

#include <algorithm>

#include "engine/drawing/cameras/camera.h"
#include "engine/scene/scene_object.h"

namespace vorn {
namespace {

// A corner of the bounds and the same corner of the view, as they lie in the plane of the bounds.
struct CornerPair {
  Ray sight;
  Vector3 bound;
  Vector3 gap;  // from the view's corner to that, in the camera's space
};

// `side` is -1 for the bottom left, 1 for the top right.
CornerPair CornerOf(const ViewBounds& bounds, const Camera& camera, float side) {
  const Plane plane = Plane::Through(bounds.frame.TransformPoint(bounds.center),
                                     Normalized(bounds.frame.TransformVector(kViewForward)));
  const Ray sight = ViewportRay(camera, Vector2{1 + side, 1 + side} / 2);
  const Vector3 bound = bounds.frame.TransformPoint(bounds.center + bounds.extents * side);
  const Vector3 seen = sight.At(DistanceAlong(sight, plane));
  return {sight, bound, Inverse(camera.Object().Rotation()) * (bound - seen)};
}

Vector3 RightOf(const Camera& camera) {
  return camera.Object().Rotation() * kViewRight;
}

}  // namespace

Vector3 ViewBounds::VerticalCorrection(const Camera& camera) const {
  const CornerPair near = CornerOf(*this, camera, -1), far = CornerOf(*this, camera, 1);
  const CornerPair* passed = near.gap.y > 0 ? &near : far.gap.y < 0 ? &far : nullptr;
  if (!passed) return {};
  const Plane edgeOfView = Plane::Through(
      passed->sight.origin, Normalized(Cross(RightOf(camera), passed->sight.direction)));
  const Vector3 forward = FlatForward(camera);
  return forward * -DistanceAlong({passed->bound, forward}, edgeOfView);
}

Vector3 ViewBounds::HorizontalCorrection(const Camera& camera) const {
  const float toTheLeft = std::min(CornerOf(*this, camera, 1).gap.x, 0.0f);
  return RightOf(camera) * std::max(toTheLeft, CornerOf(*this, camera, -1).gap.x);
}

Ray ViewportRay(const Camera& camera, Vector2 viewport) {
  const Vector3 eye = camera.Object().Position();
  // A point far out keeps the direction exact.
  return {eye, Normalized(camera.ViewportToWorld(ToVector3(viewport, camera.far)) - eye)};
}

float DistanceAlong(const Ray& ray, const Plane& plane) {
  const float approach = Dot(plane.normal, ray.direction);
  return approach == 0 ? 0 : -plane.DistanceTo(ray.origin) / approach;
}

Vector3 FlatForward(const Camera& camera) {
  return Normalized(Scaled(camera.Object().Forward(), {1, 0, 1}));
}

}  // namespace vorn
