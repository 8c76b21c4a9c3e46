/*
 * Fades an object by its alpha, and when fading out deactivates it at the end.
 */
#include "ui/visibility/fading.h"

#include "engine/tweens/tweeners.h"
#include "engine/widgets/panels/panel.h"
#include "engine/widgets/widget.h"

namespace vorn {

void SetActiveFading(SceneObject& object, bool active, float seconds) {
  // An object must be active while it fades in; fading out leaves this to whenFinished.
  if (active || seconds <= 0) object.SetActive(active);
  if (!object.Get<Panel>()) object.GetOrAdd<Widget>();
  TweenAlpha& fade = TweenAlpha::Begin(object, seconds, active ? 1 : 0);
  if (!active) fade.whenFinished = [&object] { object.SetActive(false); };
}

}  // namespace vorn
