// Drains the colour from all that the sun shines on, except round one place.
#pragma once

#include <algorithm>

#include "engine/drawing/drawing.h"
#include "engine/scene/scene.h"

namespace vorn::Desaturation {

inline void SetDesaturationEnabled(bool enabled) {
  Service<Drawing>().globals.SetKeyword("DESATURATION_ON", enabled);
}

// At 1 all is grey.
inline void SetDesaturationFactor(float factor) {
  Service<Drawing>().globals.Set("_DesaturationFactor", std::clamp(factor, 0.0f, 1.0f));
}

// Both of what keeps its colour.
inline void SetDesaturationRadius(float radius) {
  Service<Drawing>().globals.Set("_DesaturationRadius", radius);
}
inline void SetDesaturationCentre(Vector3 position) {
  Service<Drawing>().globals.Set("_DesaturationCentre", position);
}

}  // namespace vorn::Desaturation
