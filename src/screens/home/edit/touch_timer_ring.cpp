#include "screens/home/edit/touch_timer_ring.h"

#include <algorithm>

#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/sprite.h"
#include "view/world/tile_view_utils.h"

namespace vorn {

void TouchTimerRing::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("widget", widget_);
  settings.Require("fillerSprite", fillerSprite_);
}

void TouchTimerRing::StartFilling(Vector3 worldPosition, float seconds) {
  worldPosition_ = worldPosition;
  widget_->SetAlpha(0);
  StopRoutines();
  Object().SetActive(true);
  Start(Fill(seconds));
}

void TouchTimerRing::FinishedFilling() {
  fillerSprite_->SetFillAmount(1);
  CancelFilling();
}

void TouchTimerRing::CancelFilling() {
  StopRoutines();
  if (!Object().IsActiveInHierarchy()) return Object().SetActive(false);
  Start(FadeOut());
}

FrameRoutine TouchTimerRing::Fill(float seconds) {
  constexpr float kLongestTapSeconds = 0.1f;
  for (float held = 0; held < seconds;) {
    held += SceneClock().DeltaTime();
    if (held > kLongestTapSeconds) widget_->SetAlpha(1);
    fillerSprite_->SetFillAmount(std::min(held / seconds, 1.0f));
    co_await NextFrame();
  }
}

FrameRoutine TouchTimerRing::FadeOut() {
  while (widget_->Alpha() > 0) {
    widget_->SetAlpha(std::max(widget_->Alpha() - SceneClock().DeltaTime(), 0.0f));
    co_await NextFrame();
  }
  Object().SetActive(false);
}

// A dialog that opens meanwhile ends the fading, and it would stand there again afterwards.
void TouchTimerRing::OnDisabled() {
  if (widget_) widget_->SetAlpha(0);
}

void TouchTimerRing::OnLateFrame() {
  Object().SetPosition(TileViewUtils::UIPositionFromWorldView(worldPosition_, Object()));
}

REGISTER_COMPONENT(TouchTimerRing);

}  // namespace vorn
