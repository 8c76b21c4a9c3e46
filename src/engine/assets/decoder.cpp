/*
 * Counts the tasks given to the thread and those it has done, so that Finish can wait frame by
 * frame without blocking.
 */
#include "engine/assets/decoder.h"

namespace vorn {

void Decoder::Post(std::function<void()> task) {
  if (!worksAhead) return;
  ++started_;
  thread_.Post([this, task = std::move(task)] {
    task();
    ++done_;
  });
}

FrameRoutine Decoder::Finish() {
  for (const int64_t last = started_; done_ < last;) co_await NextFrame();
}

}  // namespace vorn
