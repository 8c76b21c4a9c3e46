#include "content/loading/turns.h"

namespace vorn {

FrameRoutine Turns::Take(std::string thing, Turn& turn) {
  while (!taken_[thing].expired()) co_await NextFrame();
  std::erase_if(taken_, [](const auto& entry) { return entry.second.expired(); });
  turn = std::make_shared<bool>();
  taken_[thing] = turn;
}

}  // namespace vorn
