#include "engine/tweens/ease.h"

#include <cmath>
#include <numbers>

namespace vorn {
namespace {

// Each family's slow start, in the order of the enum. The other two forms are mirrored from it.
constexpr float (*kSlowStarts[])(float) = {
    [](float t) { return t * t; },
    [](float t) { return t * t * t; },
    [](float t) { return t * t * t * t; },
    [](float t) { return 1 - std::sqrt(1 - t * t); },
    [](float t) { return 1 - std::cos(t * std::numbers::pi_v<float> / 2); },
    [](float t) { return t * t * (t + 1.7f * (t - 1)); },  // a tenth too far
};

}  // namespace

float Eased(Ease ease, float time) {
  if (time <= 0) return 0;
  if (time >= 1) return 1;
  if (ease == Ease::kLinear) return time;
  const int place = static_cast<int>(ease) - 1;
  const auto slowStart = kSlowStarts[place / 3];
  switch (place % 3) {
    case 0:
      return slowStart(time);
    case 1:
      return 1 - slowStart(1 - time);
    default:
      return time < 0.5f ? slowStart(2 * time) / 2 : 1 - slowStart(2 - 2 * time) / 2;
  }
}

}  // namespace vorn
