// Who gets an Escape: the topmost of those that wait for one, which is the one that was shown last.
#pragma once

#include <functional>

#include "engine/scene/component.h"

namespace vorn {

// From a component's OnFrame, in each frame in which it would take one.
void AwaitEscape(Component& component, std::function<void()> taken);

}  // namespace vorn
