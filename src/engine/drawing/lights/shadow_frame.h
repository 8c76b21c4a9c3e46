// The box, seen from the sun, that the shadow map covers: no more than where shadows fall into a
// camera's view, so that they are as fine as they can be.
#pragma once

#include "foundation/math/geometry.h"

namespace vorn {

class Camera;
class Sun;

class ShadowFrame {
 public:
  struct Fitted {
    Matrix4 worldToClip;
    float texelUnits;  // the side of a texel in the world
  };

  // `seen` holds all that the camera shows.
  ShadowFrame(const Sun& sun, const Camera& camera, const BoundingBox& seen);

  bool TakeIn(const BoundingBox& caster);  // false if its shadow is out of view
  bool IsEmpty() const { return casters_.IsEmpty(); }
  Fitted Fit(int mapSide) const;

 private:
  Matrix4 worldToSun_;
  float leastTexel_;            // [units]
  BoundingBox view_, casters_;  // in the sun's space
};

}  // namespace vorn
