#include "ui/motion/ui_action_animation.h"

#include "engine/motion/clip_player.h"
#include "engine/templates/settings.h"
#include "engine/tweens/tweener.h"

namespace vorn {

void UiActionAnimation::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("closeClip", closeClip_);
  settings.Add("closeTweener", closeTweener_);
  settings.Action("Close", this, &UiActionAnimation::Close);
}

// On a hidden object nothing would play, and so it would never end.
void UiActionAnimation::Close() {
  SceneObject& object = Object();
  ClipPlayer* player = object.GetInChildren<ClipPlayer>();
  if (player && !closeClip_.empty() && player->Play(closeClip_)) return;
  if (!closeTweener_ || !closeTweener_->Object().IsActiveInHierarchy()) return object.Destroy();
  closeTweener_->PlayForward();
  Listen(closeTweener_->finished, [&object] { object.Destroy(); });
}

REGISTER_COMPONENT(UiActionAnimation);

}  // namespace vorn
