// Runs frame routines. A program has one scheduler, which its main loop calls; whatever starts
// routines has a RoutineOwner as its last member, so that they end before what they use.
#pragma once

#include <memory>
#include <vector>

#include "system/routines/frame_routine.h"

namespace vorn {

class FrameClock;

class RoutineScheduler {
 public:
  explicit RoutineScheduler(const FrameClock& clock) : clock_(clock) {}
  ~RoutineScheduler();
  RoutineScheduler(const RoutineScheduler&) = delete;
  RoutineScheduler& operator=(const RoutineScheduler&) = delete;

  // Each once a frame. Routines whose wait is over go on in the order in which they were started.
  // An exception that leaves a routine is logged, and ends only that routine.
  void RunFrame();
  void RunEndOfFrame();

 private:
  friend class RoutineOwner;

  // Gives whether any routine went on.
  template <class IsDue>
  bool ResumeAll(IsDue isDue);
  void ResumeFollowers();

  const FrameClock& clock_;
  std::vector<std::shared_ptr<RunningRoutine>> routines_;
};

class RoutineOwner {
 public:
  explicit RoutineOwner(RoutineScheduler& scheduler) : scheduler_(scheduler) {}
  ~RoutineOwner() { StopAll(); }
  RoutineOwner(const RoutineOwner&) = delete;
  RoutineOwner& operator=(const RoutineOwner&) = delete;

  // It runs to its first wait inside this call, and may stop or destroy its owner.
  RoutineHandle Start(FrameRoutine routine);
  void StopAll();

 private:
  RoutineScheduler& scheduler_;
  std::vector<RoutineHandle> started_;
};

}  // namespace vorn
