// A line of the chat that shows for a moment beside the closed bar.
#pragma once

#include "engine/scene/component.h"

namespace vorn {

class ChatItem;
class Label;

class SideSpeechBubble : public Component {
 public:
  void Set(const ChatItem& item);  // from now on, for its whole time
  bool IsAlive() const;            // else it is fading
  void Kill();

  void Declare(Settings& settings) override;

 private:
  void OnFrame() override;

  Handle<Label> textLbl_;
  float lifeGiven_ = 3;  // [s]
  double endsAt_ = 0;    // [s] of real time
};

}  // namespace vorn
