/*
 * Lets a template's clip call ReceiveEvent by name, which raises `eventReceived` for whoever
 * listens.
 */
#include "view/animation/animation_event_handler.h"

#include "engine/templates/settings.h"

namespace vorn {

void AnimationEventHandler::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Action("ReceiveEvent", this, &AnimationEventHandler::ReceiveEvent);
}

REGISTER_COMPONENT(AnimationEventHandler);

}  // namespace vorn
