/*
 * Shows one line until `endsAt_`, then fades it out and destroys its own object, unless Set comes
 * again first and starts the time anew.
 */
#include "screens/together/chat/side_speech_bubble.h"

#include <algorithm>

#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "model/chat/chat_item.h"
#include "screens/together/raids/raid_messages.h"

namespace vorn {

void SideSpeechBubble::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("textLbl", textLbl_);
  settings.Add("lifeGiven", lifeGiven_);
}

void SideSpeechBubble::Set(const ChatItem& item) {
  // Unscaled time, so slowing or pausing the game's clock doesn't keep the bubble up.
  endsAt_ = SceneClock().UnscaledTime() + lifeGiven_;
  textLbl_->SetMarkup(item.CanUseBbCode());
  textLbl_->SetText(TranslateRaidDamage(item.GetBasicText()));
}

bool SideSpeechBubble::IsAlive() const {
  return SceneClock().UnscaledTime() < endsAt_;
}

void SideSpeechBubble::Kill() {
  Object().SetActive(false);
  Object().Destroy();
}

void SideSpeechBubble::OnFrame() {
  constexpr float kFadeSeconds = 0.5f;
  const double fadeLeft = endsAt_ + kFadeSeconds - SceneClock().UnscaledTime();
  // Before `endsAt_` the ratio is above 1 and is clamped to full; with 0.25 seconds of the fade
  // left the alpha is 0.5.
  Object().Get<Widget>()->SetAlpha(std::clamp(float(fadeLeft) / kFadeSeconds, 0.0f, 1.0f));
  if (fadeLeft <= 0) Kill();
}

REGISTER_COMPONENT(SideSpeechBubble);

}  // namespace vorn
