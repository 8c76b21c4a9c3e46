// The curves that shuttles fly: how an authored one is fitted into place, and where on it a shuttle
// is and how it leans. `ratio` goes from 0 at the start to 1 at the end, and stays there beyond.
#pragma once

#include <cstddef>
#include <span>
#include <vector>

#include "foundation/math/quaternion.h"
#include "records/config/values.h"

namespace vorn {

struct GameFeatures;

namespace ShuttlePaths {

using Authored = std::span<const config::Vector3f>;

// Moved by `origin`.
std::vector<Vector3> PreparePath(Authored path, Vector3 origin);
// Stretched along each axis so that it runs from `start` to `end`. Along an axis on which it ends
// where it began, it stays at `start`.
std::vector<Vector3> PrepareCutoverPath(Authored path, Vector3 start, Vector3 end);
// The first `cutover` points are moved to begin at `start`, the others to finish at `end`.
std::vector<Vector3> PrepareCutoverPath(Authored path, Vector3 start, Vector3 end, size_t cutover);

Vector3 Evaluate(std::span<const Vector3> path, float ratio);
Vector3 EvaluateDeriv(std::span<const Vector3> path, float ratio);
// In the scene. It pitches and banks with the curve ahead, and levels out before the end.
Quaternion GetPathOrientation(const GameFeatures& tunables, std::span<const Vector3> path,
                              float ratio);

}  // namespace ShuttlePaths
}  // namespace vorn
