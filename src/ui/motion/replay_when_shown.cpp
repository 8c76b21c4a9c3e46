// Plays the tweeners of its object from their start each time that it is shown, not only the first.
#include "engine/scene/scene_object.h"
#include "engine/templates/settings.h"
#include "engine/tweens/tweener.h"

namespace vorn {
namespace {

class ReplayWhenShown : public Component {
  void OnEnabled() override {
    for (Tweener* tweener : Object().GetAll<Tweener>()) tweener->Restart();
  }
};

}  // namespace

REGISTER_COMPONENT(ReplayWhenShown);

}  // namespace vorn
