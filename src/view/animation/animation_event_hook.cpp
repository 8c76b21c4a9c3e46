/*
 * Registers the hook as a component; its events are raised from outside.
 */
#include "view/animation/animation_event_hook.h"

#include "engine/templates/component_class.h"

namespace vorn {

REGISTER_COMPONENT(AnimationEventHook);

}  // namespace vorn
