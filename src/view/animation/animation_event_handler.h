// Passes the cues of a scene's clip on to the screen that shows it:
//
//   <event time="2.5" action="ReceiveEvent" argument="end"/>
#pragma once

#include <string_view>

#include "engine/scene/component.h"

namespace vorn {

enum class AnimationEventType { kUnknown, kAnimationStart, kAnimationEnd, kPostSound };
constexpr std::string_view NamesOf(AnimationEventType) {
  return "unknown start end sound";
}

class AnimationEventHandler : public Component {
 public:
  Event<AnimationEventType> eventReceived;

  void Declare(Settings& settings) override;

 private:
  void ReceiveEvent(AnimationEventType type) { eventReceived.Raise(type); }
};

}  // namespace vorn
