/*
 * Remembers where a press began and reports it as a tap if it ends close by, with one finger and
 * clear of the interface.
 */
#include "screens/shared/hud/world_tap.h"

#include <utility>

#include "engine/input/input.h"
#include "ui/dialogs/root_ui.h"

namespace vorn {

std::optional<Vector2> WorldTap::Read(float slackPixels) {
  const Input& input = Service<Input>();
  const Vector2 pointer = input.PointerPosition();
  if (input.PointerDown()) {
    pressedAt_ = pointer;
    if (RootUI::IsTouchHittingUI(/*ignorePassThrough=*/false)) Cancel();
  }
  if (!pressedAt_) return std::nullopt;
  // Checked each frame, so moving 25 pixels away and back is no tap.
  if (Distance(*pressedAt_, pointer) > slackPixels || input.Touches().size() > 1) Cancel();

  if (!input.PointerUp() || !std::exchange(pressedAt_, std::nullopt)) return std::nullopt;
  if (RootUI::IsTouchBlockedByUI(/*ignorePassThrough=*/false)) return std::nullopt;
  return pointer;
}

}  // namespace vorn
