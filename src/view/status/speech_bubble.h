// A line that a unit says, in a bubble that follows it on the screen for a few seconds.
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
  bool IsUnreadable() const;  // behind the HUD, or cut by the screen's edge

  Handle<Label> bodyLabel_;
  Handle<SceneObject> display_;  // hidden while the speaker is behind the camera
  bool isCutShort_ = false;      // he has come to where nobody could read it
  Handle<TransformTrackingUI> tracking_;
};

}  // namespace vorn
