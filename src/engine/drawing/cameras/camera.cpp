/*
 * Converts points between the world, the camera's viewport and the target's pixels, and draws a
 * camera on request. PixelRect gives the shape from which Aspect and then Projection follow. The
 * conversions build on one another: RayThrough uses ScreenToWorld, which uses ViewportToWorld, so
 * a change to one shows in those above it.
 */
#include "engine/drawing/cameras/camera.h"

#include <cmath>

#include "engine/drawing/drawing.h"
#include "engine/drawing/screen.h"
#include "engine/scene/roll.h"
#include "engine/templates/settings.h"
#include "foundation/logging/logger.h"

namespace vorn {

REGISTER_ELEMENT(Camera, "camera");

Camera* Camera::Main() {
  Camera* found = nullptr;
  Service<Roll<Camera>>().ForEach([&](Camera& camera) {
    // The search goes on after a match, so of several main cameras the last one visited counts.
    if (camera.isMain) found = &camera;
  });
  return found;
}

std::vector<Camera*> Camera::All() {
  std::vector<Camera*> all;
  Drawing::ListCameras(all);
  return all;
}

Matrix4 Camera::Projection() const {
  if (projection) return *projection;
  if (!orthographic) return Matrix4::Perspective(fieldOfView, Aspect(), near, far);
  const float halfWidth = halfHeight * Aspect();
  return Matrix4::Orthographic(-halfWidth, halfWidth, -halfHeight, halfHeight, near, far);
}

// Undoes the object's pose without its scale, so that z in the view is the distance in world
// units: from an unturned camera at z = -5, the origin is at 5.
Matrix4 Camera::WorldToView() const {
  const Quaternion back = Inverse(Object().Rotation());
  return Matrix4::Pose(back * -Object().Position(), back, {1, 1, 1});
}

Vector2 Camera::TargetSize() const {
  return target ? target->Size() : Service<Screen>().Size();
}

Rect Camera::PixelRect() const {
  const Vector2 size = TargetSize();
  const auto inPixels = [&](Vector2 share) {
    return Vector2{std::round(share.x * size.x), std::round(share.y * size.y)};
  };
  // The corners are rounded, not the size, so that viewports with a common edge meet exactly: the
  // halves of a target 101 pixels wide meet at 51 and are 51 and 50 wide.
  return Rect::Between(inPixels(viewport.Min()), inPixels(viewport.Max()));
}

float Camera::Aspect() const {
  const Rect pixels = PixelRect();
  // An empty rectangle has no proportion, and its height may be 0.
  return pixels.IsEmpty() ? 1 : pixels.width / pixels.height;
}

Vector3 Camera::WorldToViewport(Vector3 point) const {
  const Vector3 inView = WorldToView().TransformPoint(point);
  const Vector3 projected = Projection().ProjectPoint(inView);
  // x and y go from -1..1 to 0..1, but z is taken before projecting, since projected depth is no
  // distance.
  return {(projected.x + 1) / 2, (projected.y + 1) / 2, inView.z};
}

Vector3 Camera::ViewportToWorld(Vector3 point) const {
  // Along the line of sight, of which any two points serve; the far plane would be less exact.
  const Matrix4 clipToView = Inverse(Projection());
  const Vector3 a = clipToView.ProjectPoint({point.x * 2 - 1, point.y * 2 - 1, -1});
  const Vector3 b = clipToView.ProjectPoint({point.x * 2 - 1, point.y * 2 - 1, 0});
  // Extends the line from a to b until its z is the wanted one. In perspective with near 0.3 and
  // far 1000, a lies at 0.3 and b at about 0.6, so a point at 10 is some 32 times their gap away
  // from a.
  return Object().Position() +
         Object().Rotation() * (a + (b - a) * ((point.z - a.z) / (b.z - a.z)));
}

Vector3 Camera::WorldToScreen(Vector3 point) const {
  const Rect pixels = PixelRect();
  const auto [x, y, distance] = WorldToViewport(point);
  return {pixels.x + x * pixels.width, pixels.y + y * pixels.height, distance};
}

Vector3 Camera::ScreenToWorld(Vector3 point) const {
  const Rect pixels = PixelRect();
  return ViewportToWorld(
      {(point.x - pixels.x) / pixels.width, (point.y - pixels.y) / pixels.height, point.z});
}

Ray Camera::RayThrough(Vector2 screenPoint) const {
  // Two depths under one pixel give the direction, which also suits an orthographic camera, whose
  // rays don't meet in its position.
  const Vector3 origin = ScreenToWorld(ToVector3(screenPoint, near));
  return {origin, Normalized(ScreenToWorld(ToVector3(screenPoint, far)) - origin)};
}

void Camera::DrawNow() {
  // The nested call leaves the flag set, and the outer one clears it at its end.
  if (std::exchange(isDrawing_, true)) return;  // one of its own hooks asks
  try {
    beforeDrawing.Raise();
    Service<Drawing>().DrawView(*this);
    afterDrawing.Raise();
  } catch (const std::exception& exception) {
    Logger::Error(0, "A camera failed:", Object().Path(), exception.what());
  }
  isDrawing_ = false;
}

void Camera::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("main", isMain);
  settings.Add("order", order);
  settings.Add("layers", layers);
  settings.Add("clear", clear);
  settings.Add("background", background);
  settings.Add("orthographic", orthographic);
  settings.Add("fieldOfView", fieldOfView);
  settings.Add("halfHeight", halfHeight);
  settings.Add("near", near);
  settings.Add("far", far);
  settings.Add("viewport", viewport);
}

void Camera::OnEnabled() {
  Service<Roll<Camera>>().Join(*this);
  Service<Drawing>();  // which draws it from now on
}

void Camera::OnDisabled() {
  Service<Roll<Camera>>().Leave(*this);
}

}  // namespace vorn
