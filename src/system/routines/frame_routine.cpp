/*
 * Drives a routine from wait to wait. Run goes down to the innermost child first; when a child is
 * done, its parent is resumed and takes it back, which rethrows the child's failure inside the
 * parent.
 */
#include "system/routines/frame_routine.h"

namespace vorn {

bool FrameRoutine::Step() {
  promise_type& routine = frame_.promise();
  routine.Run(/*stopped=*/false);
  if (routine.failure_) std::rethrow_exception(std::exchange(routine.failure_, nullptr));
  return frame_.done();
}

// `stopped` is a reference because the routine may be stopped while it runs: the flag is read
// again after each resume.
void FrameRoutine::promise_type::Run(const bool& stopped) {
  const Frame frame = Frame::from_promise(*this);
  while (!frame.done() && !stopped) {
    const auto* other = std::get_if<RoutineHandle>(&wait_);
    if (other && other->IsRunning()) return;
    if (child_.frame_) {
      child_.frame_.promise().Run(stopped);
      if (stopped || !child_.frame_.done()) return;
    }
    // Awaiting a child sets no wait, so the old one must not linger here.
    wait_ = NextFrame();
    frame.resume();
    // A new child starts at once, and the routine that is waited for may have ended already.
    if (!child_.frame_ && !std::holds_alternative<RoutineHandle>(wait_)) return;
  }
}

const RoutineWait& FrameRoutine::promise_type::Wait() const {
  return child_.frame_ ? child_.frame_.promise().Wait() : wait_;
}

void FrameRoutine::promise_type::TakeBackFromChild() {
  // Moved out, so that child_ is empty when the parent goes on and the child is destroyed even if
  // this throws.
  const FrameRoutine child = std::move(child_);
  if (const auto& failure = child.frame_.promise().failure_) std::rethrow_exception(failure);
}

}  // namespace vorn
