/*
 * Builds a flat band along a path of points, anew for each camera, with its width turned across
 * the line of sight. Bounds() and Submit() both begin with UpdatePath(), which has the subclass
 * list its points in world space. A line lists given points; a trail records in OnLateFrame()
 * where its object was, and lists those places from the newest to the oldest.
 */
#include "engine/drawing/renderers/ribbons.h"

#include <algorithm>

#include "engine/drawing/cameras/camera.h"
#include "engine/templates/settings.h"

namespace vorn {

REGISTER_COMPONENT(LineRenderer);
REGISTER_COMPONENT(TrailRenderer);

void Ribbon::UpdatePath() {
  path_.clear();
  ListPoints(path_);
  // Neighbours at one place would give a step without length, and so no direction for the band.
  path_.erase(std::unique(path_.begin(), path_.end(), NearlyEqual), path_.end());
}

BoundingBox Ribbon::Bounds() {
  UpdatePath();
  float widest = 0;
  for (const Curve::Key& key : width.Keys()) widest = std::max(widest, key.value);
  BoundingBox bounds;
  for (const Vector3 point : path_) {
    // The band may turn any way, depending on the camera, so each point gets the widest key on all
    // axes.
    bounds.Include(BoundingBox::Around(point, {widest, widest, widest}));
  }
  return bounds;
}

void Ribbon::Submit(DrawList& list) {
  UpdatePath();
  if (path_.size() < 2) return;
  float length = 0, gone = 0;
  for (size_t i = 1; i < path_.size(); ++i) length += Distance(path_[i - 1], path_[i]);

  const Camera& camera = list.Viewer();
  mesh_.Clear();
  for (uint32_t i = 0; i < path_.size(); ++i) {
    // The ends stand in for the neighbour that they lack, and so take the direction of their only
    // segment.
    const Vector3 point = path_[i], before = path_[i == 0 ? 0 : i - 1],
                  after = path_[std::min<size_t>(i + 1, path_.size() - 1)];
    gone += Distance(before, point);
    const float share = gone / length;
    const Vector3 sight =
        camera.orthographic ? camera.Object().Forward() : point - camera.Object().Position();
    const Vector3 aside = Normalized(Cross(sight, Normalized(after - before))) * width.At(share);
    for (const float v : {0.0f, 1.0f}) {
      mesh_.positions.push_back(point + aside * (v - 0.5f));
      mesh_.colors.push_back(color.At(share));
      mesh_.uvs[0].push_back({share, v});
    }
    if (i == 0) continue;
    // Each point adds two vertices; for `i` = 2 the triangles are 2, 3, 5 and 2, 5, 4.
    for (const uint32_t corner : {0, 1, 3, 0, 3, 2}) mesh_.indices.push_back(2 * (i - 1) + corner);
  }
  mesh_.Changed();
  Draw draw = DrawOf(mesh_);
  draw.pose = {};
  draw.joins = true;
  list.Add(draw);
}

void Ribbon::Declare(Settings& settings) {
  Renderer::Declare(settings);
  settings.Add("width", width);
  settings.Add("color", color);
}

void LineRenderer::ListPoints(std::vector<Vector3>& path) const {
  for (const Vector3 point : points) {
    path.push_back(inWorld ? point : Object().LocalToWorld().TransformPoint(point));
  }
}

void LineRenderer::Declare(Settings& settings) {
  Ribbon::Declare(settings);
  settings.Add("points", points);
  settings.Add("inWorld", inWorld);
}

void TrailRenderer::OnLateFrame() {
  const double now = SceneClock().Time();
  std::erase_if(places_, [&](const Place& place) { return now - place.time > seconds; });
  const Vector3 position = Object().Position();
  // With a spacing of 0.1 and steps of 0.04 in a line, a place is added at each third step.
  if (places_.empty() || Distance(places_.back().position, position) >= spacing) {
    places_.push_back({position, now});
  }
}

void TrailRenderer::OnDisabled() {
  Ribbon::OnDisabled();
  Clear();
}

void TrailRenderer::ListPoints(std::vector<Vector3>& path) const {
  // Closes the gap between the object and the newest place that was kept.
  path.push_back(Object().Position());
  for (auto place = places_.rbegin(); place != places_.rend(); ++place) {
    path.push_back(place->position);
  }
}

void TrailRenderer::Declare(Settings& settings) {
  Ribbon::Declare(settings);
  settings.Add("seconds", seconds);
  settings.Add("spacing", spacing);
}

}  // namespace vorn
