// Named channels by which one piece of the interface hides others that it doesn't know:
//
//   <ChannelHider channel="bottom_hud"/>                          while this one is enabled,
//   <ChannelHidden channel="bottom_hud" alphaTweenTime="0.2"/>    this one's object is inactive
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "engine/scene/scene_object.h"

namespace vorn {

// The scene's service that knows which channels have a hider.
class HiddenChannels {
 public:
  bool IsHidden(std::string_view channel) const { return hiders_.contains(channel); }
  Event<const std::string&> changed;  // its first hider has come, or its last has gone

 private:
  friend class ChannelHider;
  void Join(const std::string& channel);
  void Leave(const std::string& channel);

  std::map<std::string, int32_t, std::less<>> hiders_;
};

class ChannelHider : public Component {
 public:
  // Adds a hider to the object, or takes away all that it has for the channel.
  static void Set(SceneObject& object, const std::string& channel, bool shouldHide);
  void SetChannel(std::string channel);

  void Declare(Settings& settings) override;

 private:
  void OnEnabled() override { Hide(channel_); }
  void OnDisabled() override { Hide({}); }
  void Hide(std::string channel);

  std::string channel_;
  std::string hidden_;  // the one that it counts for now
};

class ChannelHidden : public Component {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnFirstFrame() override { Switch(0); }
  void Switch(float fadeSeconds);

  std::string channel_;
  float alphaTweenTime_ = 0;  // [s]
  std::optional<bool> shown_;
};

}  // namespace vorn
