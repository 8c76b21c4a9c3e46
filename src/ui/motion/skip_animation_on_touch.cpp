#include "ui/motion/skip_animation_on_touch.h"

#include "engine/input/input.h"
#include "engine/motion/clip_player.h"
#include "engine/scene/scene.h"
#include "engine/templates/component_class.h"

namespace vorn {

// Played fast and not stopped, so that the clips' events still come.
void SkipAnimationOnTouch::OnFrame() {
  constexpr float kRush = 10000;
  if (hasSpedUp_ || Service<Input>().Touches().empty()) return;
  hasSpedUp_ = true;
  if (ClipPlayer* player = Object().Get<ClipPlayer>()) {
    for (ClipState& state : player->States()) state.speed *= kRush;
  }
}

REGISTER_COMPONENT(SkipAnimationOnTouch);

}  // namespace vorn
