/*
 * Runs a routine that waits, fades the sprite out, loads the next picture while nothing shows, and
 * fades it in again. The routine and the tween run side by side, so whoever stops or replaces one
 * has to deal with the fade too.
 */
#include "engine/widgets/sprites/cycling_scaling_sprite.h"

#include "engine/templates/settings.h"

namespace vorn {

UIScalingSprite& CyclingScalingSprite::GetSprite() const {
  if (auto* sprite = Object().Get<UIScalingSprite>()) return *sprite;
  throw Mistake("a CyclingScalingSprite needs a scaling sprite on its object");
}

void CyclingScalingSprite::SetAlpha(float alpha) {
  GetSprite().SetAlpha(alpha);
}

void CyclingScalingSprite::AddSprite(ShowSprite show, bool showNow) {
  if (!show) return;
  sprites_.push_back(std::move(show));
  if (!showNow) return;
  index_ = sprites_.size() - 1;
  sprites_.back()(GetSprite());
  fade_.Kill();
  SetAlpha(1);
}

void CyclingScalingSprite::StartCycling(float delaySeconds) {
  if (!Object().IsActiveInHierarchy()) return;
  // Otherwise two routines would fade the same sprite.
  StopCycling();
  Start(Cycle(delaySeconds));
}

// It isn't left half faded.
void CyclingScalingSprite::StopCycling() {
  StopRoutines();
  fade_.Kill();
  SetAlpha(1);
}

FrameRoutine CyclingScalingSprite::Cycle(float delaySeconds) {
  while (sprites_.size() >= 2) {
    co_await Seconds(delaySeconds);
    co_await FadeTo(0);
    // The list may have been cleared during the waits, and the remainder by zero must not be
    // taken. The old picture then fades in again and the loop ends.
    if (!sprites_.empty()) {
      index_ = (index_ + 1) % sprites_.size();
      sprites_[index_](GetSprite());
    }
    co_await FadeTo(1);
  }
}

Seconds CyclingScalingSprite::FadeTo(float alpha) {
  constexpr float kFadeSeconds = 0.4f;
  fade_.Kill();
  fade_ = TweenTo(*this, &CyclingScalingSprite::Alpha, &CyclingScalingSprite::SetAlpha, alpha,
                  kFadeSeconds);
  // The routine waits just as long as the tween runs.
  return Seconds(kFadeSeconds);
}

REGISTER_COMPONENT(CyclingScalingSprite);

}  // namespace vorn
