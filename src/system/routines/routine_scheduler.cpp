#include "system/routines/routine_scheduler.h"

#include <algorithm>

#include "foundation/logging/logger.h"
#include "system/time/frame_clock.h"

namespace vorn {

class RunningRoutine {
 public:
  explicit RunningRoutine(FrameRoutine routine) : routine_(std::move(routine)) {}

  bool HasEnded() const { return ended_; }

  template <class Kind>
  const Kind* WaitsFor() const {
    return ended_ || inStep_ ? nullptr : std::get_if<Kind>(&routine_.frame_.promise().Wait());
  }

  bool IsTimeUp(const FrameClock& clock) const {
    // A wait of whole frames must not take one more because their times were rounded.
    constexpr double kSlackSeconds = 1e-5;
    if (clock.FrameNumber() == waitingSince_.frame) return false;
    if (const auto* wait = WaitsFor<Seconds>()) {
      return clock.Time() - waitingSince_.time + kSlackSeconds >= wait->length;
    }
    if (const auto* wait = WaitsFor<RealSeconds>()) {
      return clock.UnscaledTime() - waitingSince_.unscaledTime + kSlackSeconds >= wait->length;
    }
    return WaitsFor<NextFrame>() != nullptr;
  }

  void Resume(const FrameClock& clock) {
    inStep_ = true;
    routine_.frame_.promise().Run(ended_);
    inStep_ = false;
    waitingSince_ = {clock.FrameNumber(), clock.Time(), clock.UnscaledTime()};
    if (!ended_ && !routine_.frame_.done()) return;
    if (const auto& failure = routine_.frame_.promise().failure_) LogFailure(failure);
    Stop();
  }

  void Stop() {
    ended_ = true;
    // Moved out first: the destructors of its locals may stop it again.
    if (!inStep_) const FrameRoutine destroyed = std::move(routine_);
  }

 private:
  static void LogFailure(const std::exception_ptr& failure) {
    try {
      std::rethrow_exception(failure);
    } catch (const std::exception& exception) {
      Logger::Error(0, "A routine ended with an exception:", exception.what());
    }
  }

  FrameRoutine routine_;
  bool inStep_ = false;
  bool ended_ = false;
  struct {
    int64_t frame = 0;
    double time = 0;
    double unscaledTime = 0;
  } waitingSince_;
};

bool RoutineHandle::IsRunning() const {
  const auto routine = routine_.lock();
  return routine && !routine->HasEnded();
}

void RoutineHandle::Stop() const {
  if (const auto routine = routine_.lock()) routine->Stop();
}

RoutineScheduler::~RoutineScheduler() {
  for (size_t i = 0; i < routines_.size(); ++i) routines_[i]->Stop();
}

template <class IsDue>
bool RoutineScheduler::ResumeAll(IsDue isDue) {
  bool resumed = false;
  for (size_t i = 0; i < routines_.size(); ++i) {
    if (!isDue(*routines_[i])) continue;
    const auto routine = routines_[i];
    routine->Resume(clock_);
    resumed = true;
  }
  return resumed;
}

// Whoever waits for a routine goes on in the frame in which that ends, whichever began first.
void RoutineScheduler::ResumeFollowers() {
  while (ResumeAll([](const RunningRoutine& routine) {
    const auto* other = routine.WaitsFor<RoutineHandle>();
    return other && !other->IsRunning();
  })) {
  }
  std::erase_if(routines_, [](const auto& routine) { return routine->HasEnded(); });
}

void RoutineScheduler::RunFrame() {
  ResumeAll([this](const RunningRoutine& routine) { return routine.IsTimeUp(clock_); });
  ResumeFollowers();
}

void RoutineScheduler::RunEndOfFrame() {
  ResumeAll([count = routines_.size()](const RunningRoutine& routine) mutable {
    // Those that begin meanwhile wait for the end of the next frame.
    if (count == 0) return false;
    --count;
    return routine.WaitsFor<EndOfFrame>() != nullptr;
  });
  ResumeFollowers();
}

RoutineHandle RoutineOwner::Start(FrameRoutine routine) {
  const auto running = std::make_shared<RunningRoutine>(std::move(routine));
  std::erase_if(started_, [](const RoutineHandle& handle) { return !handle.IsRunning(); });
  started_.emplace_back(running);
  scheduler_.routines_.push_back(running);
  running->Resume(scheduler_.clock_);
  return RoutineHandle(running);
}

void RoutineOwner::StopAll() {
  // From a list of its own, since a routine's destructors may start another or destroy this owner.
  for (const RoutineHandle& handle : std::exchange(started_, {})) handle.Stop();
}

}  // namespace vorn
