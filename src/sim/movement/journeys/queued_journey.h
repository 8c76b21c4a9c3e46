// Where a troop is to drive in its vehicle form.
#pragma once

#include "foundation/math/vector2.h"

namespace vorn {

struct QueuedJourney {
  Vector2 destination = {};
  bool isAimless = false;  // it roams for a while instead
};

}  // namespace vorn
