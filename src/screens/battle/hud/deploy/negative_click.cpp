#include "screens/battle/hud/deploy/negative_click.h"

#include "engine/drawing/cameras/camera.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "foundation/text/lang.h"
#include "view/texts/world_texts.h"
#include "view/world/tile_view_utils.h"

namespace vorn {
namespace {

std::string GetTextForRefusal(TryDeployResult result) {
  switch (result) {
    case TryDeployResult::FailStunned:
      return Lang::Tran("negative-click-stunned", "STUNNED");
    case TryDeployResult::FailHacked:
      return Lang::Tran("negative-click-hacked", "CONFUSED");
    case TryDeployResult::FailNoRoom:
      return Lang::Tran("negative-click-no-room");
    case TryDeployResult::FailNoTarget:
      return Lang::Tran("negative-click-no-target");
    case TryDeployResult::FailOutOfRange:
      return Lang::Tran("negative-click-out-of-range");
    case TryDeployResult::FailNoneChosen:
      return Lang::Tran("negative-click-none-chosen");
    default:
      return {};
  }
}

}  // namespace

void NegativeClick::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("textColor", textColor_);
  settings.Add("textHoldTime", textHoldTime_);
  settings.Add("textFadeTime", textFadeTime_);
  settings.Add("textOffset", textOffset_);
  settings.Add("turnOffTime", turnOffTime_);
}

void NegativeClick::ShowAtPosition(Vector3 ground, TryDeployResult result) {
  // Off and on again: that ends the wait of the last tap, and restarts its effects.
  const Vector3 place = TileViewUtils::ModelToView(ground);
  Object().SetActive(false);
  Object().SetPosition(place);
  Object().SetActive(true);
  Start(TurnOff());

  SceneObjectUtils::SetActiveIfExists(textOverlay_, false);
  std::string text = GetTextForRefusal(result);
  if (text.empty()) return;
  if (!textOverlay_) textOverlay_ = GenericTextOverlay::Create();
  if (!textOverlay_) return;
  // High up on the screen it stands below the tap: above it, the hint about the aim would cover it.
  constexpr float kHighUp = 0.75f;  // of the screen's height
  const Camera* camera = TileViewUtils::WorldCamera();
  const bool isHighUp = camera && camera->WorldToViewport(place).y > kHighUp;
  textOverlay_->ShowText(std::move(text), place, textOffset_ * (isHighUp ? -1 : 1), textColor_,
                         textHoldTime_, textFadeTime_);
}

FrameRoutine NegativeClick::TurnOff() {
  co_await RealSeconds(turnOffTime_);  // the battle may be slow, for the aiming
  SceneObjectUtils::SetActiveIfExists(textOverlay_, false);
  Object().SetActive(false);
}

void NegativeClick::OnDestroyed() {
  if (textOverlay_) textOverlay_->Object().Destroy();
}

REGISTER_COMPONENT(NegativeClick);

}  // namespace vorn
