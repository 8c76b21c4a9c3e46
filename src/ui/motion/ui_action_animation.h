// Closes its object with a clip, which leaves the object there, or with a tweener, after which the
// object is destroyed. With neither it is destroyed at once. No template of the demo
// has one.
#pragma once

#include <string>

#include "engine/scene/scene_object.h"
#include "ui/dialogs/ui_action_handler.h"

namespace vorn {

class Tweener;

class UiActionAnimation : public Component, public IUIActionHandler {
 public:
  void Close() override;

  void Declare(Settings& settings) override;

 private:
  std::string closeClip_;  // of the first ClipPlayer on or below its object
  Handle<Tweener> closeTweener_;
};

}  // namespace vorn
