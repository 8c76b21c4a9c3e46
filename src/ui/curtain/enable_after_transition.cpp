// Keeps its `objects` hidden until the curtain has gone. Only templates use it.
#include <vector>

#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "ui/curtain/transition.h"

namespace vorn {

class EnableAfterTransition : public Component {
 public:
  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Require("objects", objects_);
  }

 private:
  void OnEnabled() override { SetWaiting(Transition::State() != TransitionState::FadingOut); }
  void OnFrame() override {
    if (waiting_ && !Transition::Transitioning()) SetWaiting(false);
  }
  void SetWaiting(bool waiting) {
    waiting_ = waiting;
    SceneObjectUtils::SetAllActive(!waiting, objects_);
  }

  std::vector<Handle<SceneObject>> objects_;
  bool waiting_ = false;
};
REGISTER_COMPONENT(EnableAfterTransition);

}  // namespace vorn
