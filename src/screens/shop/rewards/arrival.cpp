/*
 * Hides the widget on creation by making it transparent and scaling it to nothing, counts
 * delaySeconds down in real time, and then starts the tweens, the sound and the began event
 * together.
 */
#include "screens/shop/rewards/arrival.h"

#include "content/sound/sound.h"
#include "engine/templates/component_class.h"
#include "engine/tweens/tween.h"
#include "engine/tweens/tweeners.h"

namespace vorn {

void Arrival::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("delaySeconds", delaySeconds);
  settings.Add("seconds", seconds_);
  settings.Add("startScale", startScale_);
  settings.Add("sound", sound_);
}

void Arrival::OnCreated() {
  TweenAlpha::Begin(Object(), 0, 0);
  Object().SetLocalScale({});  // out of reach, too
}

void Arrival::OnFrame() {
  delaySeconds -= TweenDeltaSeconds(/*realTime=*/true);
  if (delaySeconds > 0) return;
  // Switching itself off ends the frame calls, so the arrival plays once.
  SetEnabled(false);

  Object().SetLocalScale({startScale_, startScale_, startScale_});
  TweenScale::Begin(Object(), seconds_, {1, 1, 1}, Ease::kOutBack);
  TweenAlpha::Begin(Object(), seconds_, 1, Ease::kOutCubic);
  if (!sound_.empty()) Service<Sound>().PostEvent(sound_);
  began.Raise();
}

REGISTER_COMPONENT(Arrival);

}  // namespace vorn
