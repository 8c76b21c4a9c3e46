/*
 * Starts its event on its own object at the first frame, then stops and restarts it as the effects
 * switch flips.
 */
#include "content/sound/vorn_3d_sound.h"

#include "content/sound/sound.h"
#include "engine/templates/settings.h"

namespace vorn {

void Vorn3DSound::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("event", event_);
}

void Vorn3DSound::OnFirstFrame() {
  // The switch alone must not start it while the component is disabled.
  Listen(Service<Sound>().sfxSettingChanged,
         [this](bool enabled) { SetPlaying(enabled && IsActiveAndEnabled()); });
  SetPlaying(true);
}

void Vorn3DSound::SetPlaying(bool playing) {
  Sound& sound = Service<Sound>();
  if (playing) {
    sound.PostEvent(event_, &Object());
  } else {
    sound.PostStopEvent(event_, &Object());
  }
}

REGISTER_COMPONENT(Vorn3DSound);

}  // namespace vorn
