/*
 * Enabled disablers share one count. Each starts a routine that hides the view once it is ready,
 * and the last one to be disabled shows it again.
 */
#include "view/world/world_disabler.h"

#include <cstdint>

#include "engine/scene/scene.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/component_class.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

struct EnabledWorldDisablers {
  int32_t count = 0;
};

}  // namespace

REGISTER_COMPONENT(WorldDisabler);

WorldDisabler& WorldDisabler::Attach(SceneObject& parent) {
  return SceneObject::Create("WorldViewDisabler", &parent).Add<WorldDisabler>();
}

void WorldDisabler::OnEnabled() {
  ++Service<EnabledWorldDisablers>().count;
  Start(HideWorldOnceReady());
}

// Hiding the view before that would end its population.
FrameRoutine WorldDisabler::HideWorldOnceReady() {
  while (WorldView::Current() && !WorldView::IsReady()) co_await NextFrame();
  SceneObjectUtils::SetActiveIfExists(WorldView::Current(), false);
}

void WorldDisabler::OnDisabled() {
  // Comes first, as a routine that still waits could otherwise hide the view after it was shown
  // again.
  StopRoutines();
  // With two enabled, the first to go leaves a count of 1 and the world stays hidden.
  if (--Service<EnabledWorldDisablers>().count == 0) {
    SceneObjectUtils::SetActiveIfExists(WorldView::Current(), true);
  }
}

}  // namespace vorn
