// A line that a unit says, in a bubble that follows it on the screen for a few seconds. These count
// from when it can be read: a troop that comes home speaks while it is still on board.
#pragma once

#include "engine/scene/scene_object.h"
#include "records/forward.h"

namespace vorn {

class Label;
class TransformTrackingUI;

class SpeechBubble : public Component {
 public:
  // Null without a shown world, or if the config's template doesn't load.
  static SpeechBubble* Show(const config::SpeechBubbleTemplate& line, SceneObject& trackee);

  void Declare(Settings& settings) override;

 private:
  void OnFrame() override;
  bool IsReadable() const;  // not behind the HUD or the curtain, nor cut by the screen's edge

  Handle<Label> bodyLabel_;
  Handle<SceneObject> display_;  // hidden while the speaker is behind the camera
  float duration_ = 0, secondsLeft_ = 0;  // he waits no longer than he speaks
  bool hasBegun_ = false;
  bool isCutShort_ = false;  // he has come to where nobody could read it
  Handle<TransformTrackingUI> tracking_;
};

}  // namespace vorn
