// A box that rays hit while it is active and enabled. It turns and scales with its object.
#pragma once

#include <limits>
#include <optional>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/layers.h"
#include "foundation/math/geometry.h"

namespace vorn {

class BoxCollider : public Component {
 public:
  Vector3 center;
  Vector3 size{1, 1, 1};

  BoundingBox Bounds() const;                      // in the world
  std::optional<float> Hit(const Ray& ray) const;  // how far along it; never from inside

  void Declare(Settings& settings) override;

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  BoundingBox LocalBox() const;
};

struct RayHit {
  BoxCollider* collider;
  Vector3 point;
  float distance;
};

inline constexpr float kAnyDistance = std::numeric_limits<float>::infinity();

// The nearest, and all from near to far.
std::optional<RayHit> CastRay(const Ray& ray, LayerMask layers = {}, float reach = kAnyDistance);
std::vector<RayHit> CastRayThroughAll(const Ray& ray, LayerMask layers = {},
                                      float reach = kAnyDistance);

}  // namespace vorn
