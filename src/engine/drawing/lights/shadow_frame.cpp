#include "engine/drawing/lights/shadow_frame.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/cameras/camera.h"
#include "engine/drawing/lights/sun.h"
#include "engine/scene/scene_object.h"

namespace vorn {
namespace {

constexpr float kTexelsOfEdge = 3;  // how far the shaders blur

struct Stretch {
  float start, length;
};

// The size grows in steps and the start moves by whole texels, or edges would crawl as the view
// moves. A few texels at each end stay clear: they stand for all that lies outside.
Stretch SteadyStretch(float from, float to, int texels, float leastTexel) {
  constexpr float kStepsToDouble = 4, kClearTexels = 4;
  const float needed = std::max((to - from) * (1 + 3 * kClearTexels / texels), leastTexel * texels);
  const float length = std::exp2(std::ceil(std::log2(needed) * kStepsToDouble) / kStepsToDouble);
  const float texel = length / texels;
  return {(std::floor(from / texel) - kClearTexels) * texel, length};
}

}  // namespace

ShadowFrame::ShadowFrame(const Sun& sun, const Camera& camera, const BoundingBox& seen)
    : worldToSun_(Matrix4::Pose({}, Inverse(sun.Object().Rotation()), {1, 1, 1})),
      leastTexel_(std::max(sun.softness / kTexelsOfEdge, 1e-4f)) {
  std::array<Vector3, 8> corners;
  const float reach = std::min(camera.far, sun.shadowDistance);
  for (int i = 0; i < 8; ++i) {
    corners[i] = camera.ViewportToWorld(
        {i & 1 ? 1.0f : 0.0f, i & 2 ? 1.0f : 0.0f, i & 4 ? reach : camera.near});
  }
  // A world is flat: of the view's twelve edges only what lies at the height of things counts.
  for (int i = 0; i < 8; ++i) {
    for (const int along : {1, 2, 4}) {
      const Vector3 a = corners[i], b = corners[i ^ along];
      const float height = std::clamp(a.y, seen.min.y, seen.max.y);
      if (height < std::min(a.y, b.y) || height > std::max(a.y, b.y)) continue;
      view_.Include(
          worldToSun_.TransformPoint(height == a.y ? a : Lerp(a, b, (height - a.y) / (b.y - a.y))));
    }
  }
}

bool ShadowFrame::TakeIn(const BoundingBox& caster) {
  const BoundingBox box = caster.Transformed(worldToSun_);
  if (box.max.x < view_.min.x || box.min.x > view_.max.x || box.max.y < view_.min.y ||
      box.min.y > view_.max.y || box.min.z > view_.max.z) {
    return false;
  }
  casters_.Include(box);
  return true;
}

ShadowFrame::Fitted ShadowFrame::Fit(int mapSide) const {
  const auto stretch = [&](float Vector3::*axis) {
    return SteadyStretch(std::max(view_.min.*axis, casters_.min.*axis),
                         std::min(view_.max.*axis, casters_.max.*axis), mapSide, leastTexel_);
  };
  const Stretch x = stretch(&Vector3::x), y = stretch(&Vector3::y);
  constexpr float kDepthMargin = 1;
  return {Matrix4::Orthographic(x.start, x.start + x.length, y.start, y.start + y.length,
                                casters_.min.z - kDepthMargin, casters_.max.z + kDepthMargin) *
              worldToSun_,
          std::max(x.length, y.length) / mapSide};
}

}  // namespace vorn
