#include "screens/battle/hud/deploy/ground_tap.h"

#include <algorithm>
#include <cmath>

#include "config/features/game_features.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "ui/tooltips/tooltip.h"

namespace vorn {

bool GroundTap::Read(const GameFeatures& tunables) {
  const Input& input = Service<Input>();
  if (input.PointerDown()) {
    held_ = 0;
  } else if (!input.PointerUp()) {
    // The frame of the release doesn't count: if it was long, that would turn a tap into a hold.
    held_ += std::min(SceneClock().DeltaTime(), SceneClock().UnscaledDeltaTime());
  }
  // Here a finger that has moved by just that much drags.
  const bool ends = tap_.Read(std::nextafter(tunables.Deploy_ThresholdDist, 0.0f)).has_value();
  // A tap that puts a tooltip away, such as the question for the retreat, lands nobody.
  if (input.PointerDown() && TooltipOverlay::IsOpen()) tap_.Cancel();
  return ends && held_ < tunables.Deploy_ThresholdTime;
}

}  // namespace vorn
