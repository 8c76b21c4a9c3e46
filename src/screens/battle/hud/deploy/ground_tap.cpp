#include "screens/battle/hud/deploy/ground_tap.h"

#include <algorithm>
#include <utility>

#include "config/features/game_features.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "ui/dialogs/root_ui.h"
#include "ui/tooltips/tooltip.h"

namespace vorn {

bool GroundTap::Read(const GameFeatures& tunables) {
  const Input& input = Service<Input>();
  if (input.PointerDown()) {
    press_ = Press{input.PointerPosition()};
    // A tap that puts a tooltip away, such as the question for the retreat, lands nobody.
    if (RootUI::IsTouchHittingUI(/*ignorePassThrough=*/false) || TooltipOverlay::IsOpen()) {
      press_.reset();
    }
  } else if (press_ && !input.PointerUp()) {
    // The frame of the release doesn't count: if it was long, that would turn a tap into a hold.
    press_->held += std::min(SceneClock().DeltaTime(), SceneClock().UnscaledDeltaTime());
  }
  if (!input.PointerUp()) return false;
  const std::optional<Press> press = std::exchange(press_, std::nullopt);
  return press && Distance(press->pixel, input.PointerPosition()) < tunables.Deploy_ThresholdDist &&
         press->held < tunables.Deploy_ThresholdTime;
}

}  // namespace vorn
