// Keeps objects hidden until the curtain goes: <EnableAfterTransition objects="confetti"/>
// No template of the demo has one.
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "ui/curtain/transition.h"

namespace vorn {

class EnableAfterTransition : public Component {
 public:
  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Add("objects", objects_);
  }

 private:
  void OnEnabled() override { Show(Transition::State() == TransitionState::FadingOut); }
  void OnFrame() override {
    if (!shown_ && !Transition::Transitioning()) Show(true);
  }

  void Show(bool shown) {
    shown_ = shown;
    SceneObjectUtils::SetAllActive(shown, objects_);
  }

  std::vector<Handle<SceneObject>> objects_;
  bool shown_ = false;
};
REGISTER_COMPONENT(EnableAfterTransition);

}  // namespace vorn
