// Follows a target like a spring that is just too damped to swing, at any frame rate.
#pragma once

#include <algorithm>
#include <cmath>

namespace vorn {

// For a number or a vector. It takes about twice `smoothSeconds` to get there. The caller keeps
// `velocity` from one call to the next.
template <class Value>
Value SmoothDamp(Value current, Value target, Value& velocity, float smoothSeconds,
                 float deltaSeconds) {
  const float stiffness = 2 / std::max(smoothSeconds, 1e-4f);
  const float decay = std::exp(-stiffness * deltaSeconds);
  const Value offset = current - target;
  const Value drift = (velocity + offset * stiffness) * deltaSeconds;
  velocity = (velocity - drift * stiffness) * decay;
  return target + (offset + drift) * decay;
}

}  // namespace vorn
