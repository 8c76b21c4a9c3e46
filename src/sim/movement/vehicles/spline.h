// Catmull-Rom curves through a list of points, for vehicles, shuttles and views. `progress` counts
// segments, whatever their length: 1.5 is half way from the second point to the third. A path
// without points gives zero. Recorded battles depend on the order of the arithmetic.
#pragma once

#include <span>

#include "foundation/math/vector2.h"
#include "foundation/math/vector3.h"

namespace vorn::Spline {

// Beyond its ends the path is taken to repeat its end points.
Vector2 CatmullRom(std::span<const Vector2> path, float progress);

// As if it went on straight before its start and after its end, by so many lengths of the segment.
Vector3 CatmullRomWithOvershoot(std::span<const Vector3> path, float progress,
                                float linearUndershoot, float linearOvershoot);
Vector3 CatmullRomDerivativeWithOvershoot(std::span<const Vector3> path, float progress,
                                          float linearUndershoot, float linearOvershoot);

}  // namespace vorn::Spline
