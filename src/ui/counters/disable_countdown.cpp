/*
 * Refills its time whenever it is enabled, runs it down frame by frame and then deactivates its
 * object.
 */
#include "ui/counters/disable_countdown.h"

#include "engine/scene/scene.h"
#include "engine/templates/settings.h"

namespace vorn {

void DisableCountdown::Disable(SceneObject& target, float seconds, bool oneShot) {
  target.Add<DisableCountdown>([&](DisableCountdown& countdown) {
    // OnEnabled copies this into the time left, so a later change counts only from the next
    // showing.
    countdown.seconds_ = seconds;
    countdown.oneShot_ = oneShot;
  });
}

void DisableCountdown::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("seconds", seconds_);
  settings.Add("oneShot", oneShot_);
}

void DisableCountdown::OnFrame() {
  secondsLeft_ -= SceneClock().DeltaTime();
  if (secondsLeft_ > 0) return;
  Object().SetActive(false);
  // Without oneShot the component stays, ready for the next time the object is shown.
  if (oneShot_) Destroy();
}

REGISTER_COMPONENT(DisableCountdown);

}  // namespace vorn
