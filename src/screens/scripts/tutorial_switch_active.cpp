/*
 * Shows or hides its object depending on a switch of the user, deciding in the first frame, a
 * frame after each enabling and whenever his switches change. All three go through UpdateSwitch.
 * It keeps its last decision in isShown_, which is empty until the first one.
 */
#include "screens/scripts/tutorial_switch_active.h"

#include <utility>

#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "model/profile/player_info.h"
#include "model/profile/user_profile.h"
#include "session/session.h"
#include "ui/visibility/fading.h"

namespace vorn {

void TutorialSwitchActive::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("switchId", switchId_);
  settings.Add("inverted", inverted_);
  settings.Add("alphaTweenTime", alphaTweenTime_);
}

void TutorialSwitchActive::OnCreated() {
  // An id that the config doesn't know gets no listener, but the other two occasions still decide.
  if (!Session::HasProfile() || !Data().GetPlayerSwitcheById(switchId_)) return;
  Listen(User().Info().switchesChanged, [this] { UpdateSwitch(); });
}

void TutorialSwitchActive::OnFirstFrame() {
  UpdateSwitch();
}

// Whoever has shown the object again didn't ask the switch.
void TutorialSwitchActive::OnEnabled() {
  Start([](TutorialSwitchActive& self) -> FrameRoutine {
    // Lets the activation under way finish before the object may be hidden again.
    co_await NextFrame();
    self.UpdateSwitch();
  }(*this));
}

void TutorialSwitchActive::UpdateSwitch() {
  if (!Session::HasProfile()) return;
  const bool shown = User().Info().HasSwitch(switchId_) != inverted_;
  const bool isFirst = !isShown_;
  // The active state alone isn't enough: an object that is fading out can still be active. If
  // `shown` turns true then, isShown_ is still false and the fade in begins.
  if (Object().IsActive() == shown && !isFirst && *isShown_ == shown) return;
  isShown_ = shown;
  if (isFirst || alphaTweenTime_ <= 0) {
    Object().SetActive(shown);
  } else {
    SetActiveFading(Object(), shown, alphaTweenTime_);
  }
}

REGISTER_COMPONENT(TutorialSwitchActive);

}  // namespace vorn
