/*
 * Finds the boxes that a ray meets. Enabled colliders stand in a roll; CastRayThroughAll asks each
 * one there on a wanted layer and sorts the hits, and CastRay takes the first of them.
 */
#include "engine/colliders/box_collider.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/roll.h"
#include "engine/templates/settings.h"

namespace vorn {

REGISTER_COMPONENT(BoxCollider);

BoundingBox BoxCollider::LocalBox() const {
  // A negative size would swap the box's min and max.
  return BoundingBox::Around(center, {std::abs(size.x), std::abs(size.y), std::abs(size.z)});
}

BoundingBox BoxCollider::Bounds() const {
  return LocalBox().Transformed(Object().LocalToWorld());
}

// The world-aligned bounds enclose the turned box, so a miss there is final, but a hit has to be
// confirmed in the object's own space.
std::optional<float> BoxCollider::Hit(const Ray& ray) const {
  if (!Bounds().Hit(ray)) return std::nullopt;  // most are spared the inverse
  const Matrix4 toLocal = Object().WorldToLocal();
  // The direction keeps its transformed length, so the distance holds in the world too: at scale
  // 2, 10 units become 5, but the direction is halved as well.
  const auto distance =
      LocalBox().Hit({toLocal.TransformPoint(ray.origin), toLocal.TransformVector(ray.direction)});
  // An empty optional compares as less than 0, so a miss ends up here as well.
  return distance > 0.0f ? distance : std::nullopt;
}

void BoxCollider::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("center", center);
  settings.Add("size", size);
}

void BoxCollider::OnEnabled() {
  Service<Roll<BoxCollider>>().Join(*this);
}

void BoxCollider::OnDisabled() {
  Service<Roll<BoxCollider>>().Leave(*this);
}

std::vector<RayHit> CastRayThroughAll(const Ray& ray, LayerMask layers, float reach) {
  std::vector<RayHit> hits;
  Service<Roll<BoxCollider>>().ForEach([&](BoxCollider& collider) {
    if (!layers.Has(collider.Object().layer)) return;
    const std::optional<float> distance = collider.Hit(ray);
    if (distance && *distance <= reach) hits.push_back({&collider, ray.At(*distance), *distance});
  });
  std::ranges::stable_sort(hits, {}, &RayHit::distance);
  return hits;
}

std::optional<RayHit> CastRay(const Ray& ray, LayerMask layers, float reach) {
  const std::vector<RayHit> hits = CastRayThroughAll(ray, layers, reach);
  return hits.empty() ? std::nullopt : std::optional(hits.front());
}

}  // namespace vorn
