/*
 * Counts the enabled hiders of each channel, and shows or hides objects by whether there are some.
 * A ChannelHider joins its channel when enabled and leaves it when disabled. HiddenChannels raises
 * its event just for the first to come and the last to go, and a ChannelHidden of that channel
 * then asks it for the state.
 */
#include "ui/visibility/channels.h"

#include <utility>

#include "engine/templates/settings.h"
#include "ui/visibility/fading.h"

namespace vorn {

void HiddenChannels::Join(const std::string& channel) {
  if (++hiders_[channel] == 1) changed.Raise(channel);
}

void HiddenChannels::Leave(const std::string& channel) {
  if (--hiders_[channel] > 0) return;
  // The entry has to go before the event, because IsHidden tests only for its presence and
  // handlers ask at once.
  hiders_.erase(channel);
  changed.Raise(channel);
}

// ---- ChannelHider ----

void ChannelHider::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("channel", channel_);
}

void ChannelHider::Set(SceneObject& object, const std::string& channel, bool shouldHide) {
  if (shouldHide) return object.Add<ChannelHider>().SetChannel(channel);
  for (ChannelHider* hider : object.GetAll<ChannelHider>()) {
    if (hider->channel_ == channel) hider->DestroyNow();
  }
}

void ChannelHider::SetChannel(std::string channel) {
  channel_ = std::move(channel);
  // A disabled hider just remembers the name, and joins when it is enabled.
  if (IsActiveAndEnabled()) Hide(channel_);
}

void ChannelHider::Hide(std::string channel) {
  // Without this, setting the same channel twice would count the hider twice.
  if (channel == hidden_) return;
  const std::string left = std::exchange(hidden_, channel);
  if (!channel.empty()) Service<HiddenChannels>().Join(channel);
  if (!left.empty()) Service<HiddenChannels>().Leave(left);
}

// ---- ChannelHidden ----

void ChannelHidden::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("channel", channel_);
  settings.Add("alphaTweenTime", alphaTweenTime_);
}

void ChannelHidden::OnCreated() {
  Listen(Service<HiddenChannels>().changed, [this](const std::string& channel) {
    if (channel == channel_) Switch(alphaTweenTime_);
  });
}

void ChannelHidden::Switch(float fadeSeconds) {
  const bool shown = !Service<HiddenChannels>().IsHidden(channel_);
  // shown_ is empty at first, so the first call takes effect whatever the state; later ones act
  // only on a change.
  if (std::exchange(shown_, shown) == shown) return;
  if (alphaTweenTime_ <= 0) return Object().SetActive(shown);
  SetActiveFading(Object(), shown, fadeSeconds);
}

REGISTER_COMPONENT(ChannelHider);
REGISTER_COMPONENT(ChannelHidden);

}  // namespace vorn
