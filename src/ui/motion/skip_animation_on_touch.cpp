#include "ui/motion/skip_animation_on_touch.h"

#include "engine/input/input.h"
#include "engine/motion/clip_player.h"
#include "engine/scene/scene.h"
#include "engine/templates/component_class.h"

namespace vorn {

// Played fast and not stopped, so that the clips' events still come.
void RushClips(const SceneObject& object) {
  constexpr float kRush = 10000;
  ClipPlayer* player = object.Get<ClipPlayer>();
  if (!player) return;
  for (ClipState& state : player->States()) state.speed = kRush;
}

void SkipAnimationOnTouch::OnFrame() {
  if (hasSpedUp_ || Service<Input>().Touches().empty()) return;
  hasSpedUp_ = true;
  RushClips(Object());
}

REGISTER_COMPONENT(SkipAnimationOnTouch);

}  // namespace vorn
