// Lets one routine at a time work on a thing, so that the others find its result and don't make
// another.
#pragma once

#include <map>
#include <memory>
#include <string>

#include "system/routines/frame_routine.h"

namespace vorn {

class Turns {
 public:
  using Turn = std::shared_ptr<void>;  // lasts until it is dropped, by a stopped routine too

  FrameRoutine Take(std::string thing, Turn& turn);

 private:
  std::map<std::string, std::weak_ptr<void>> taken_;
};

}  // namespace vorn
