// Work of the client that takes many frames, written as one routine. (The simulation's, which go by
// the ticks of a world, are TickRoutines.)
//
//   FrameRoutine Banner::Show(std::string text) {
//     co_await SlideIn();      // a child: it starts at once, and its end costs no frame
//     co_await Seconds(1.5f);  // or RealSeconds, NextFrame(), EndOfFrame()
//     co_await download;       // a RoutineHandle: until that routine has ended or is stopped
//     co_await Until([&] { return tapped_; });
//   }
//
// Nothing runs until a RoutineOwner starts it, another routine awaits it, or it is stepped by hand.
// An exception passes from a child to its parent.
//
// Pass arguments by value: a routine outlives the call that made it. For the same reason a lambda
// that captures must not be a routine itself. And gcc 12 destroys a lambda or a braced aggregate
// twice if it is made inside a co_await expression: name one that owns something first.
#pragma once

#include <coroutine>
#include <exception>
#include <memory>
#include <utility>
#include <variant>

namespace vorn {

class RunningRoutine;

// A routine that was started. It doesn't own it, and may outlive it.
class RoutineHandle {
 public:
  RoutineHandle() = default;
  explicit RoutineHandle(std::weak_ptr<RunningRoutine> routine) : routine_(std::move(routine)) {}

  bool IsRunning() const;
  // From inside the routine too: it then runs on to its next wait, and is destroyed there.
  void Stop() const;

 private:
  std::weak_ptr<RunningRoutine> routine_;
};

// ---- What a routine can wait for ----
struct NextFrame {};
struct EndOfFrame {};  // after the drawing
// Of game time and of real time. Both last until the next frame at least.
struct Seconds {
  explicit Seconds(float seconds) : length(seconds) {}
  float length;
};
struct RealSeconds {
  explicit RealSeconds(float seconds) : length(seconds) {}
  float length;
};
using RoutineWait = std::variant<NextFrame, EndOfFrame, Seconds, RealSeconds, RoutineHandle>;

class [[nodiscard]] FrameRoutine {
 public:
  class promise_type;

  FrameRoutine(FrameRoutine&& other) noexcept : frame_(std::exchange(other.frame_, nullptr)) {}
  FrameRoutine& operator=(FrameRoutine&& other) noexcept {
    std::swap(frame_, other.frame_);
    return *this;
  }
  ~FrameRoutine() {
    if (frame_) frame_.destroy();
  }

  // By hand: runs it to its next wait, however long the last one was meant to be. Only a wait for
  // another routine holds. True when it has come to its end; throws what the routine throws.
  bool Step();

 private:
  friend RunningRoutine;
  using Frame = std::coroutine_handle<promise_type>;

  explicit FrameRoutine(Frame frame) : frame_(frame) {}

  Frame frame_;
};

class FrameRoutine::promise_type {
 public:
  // Declared, or gcc would fill the members from the routine's arguments as for any aggregate.
  promise_type() = default;

  FrameRoutine get_return_object() { return FrameRoutine(Frame::from_promise(*this)); }
  std::suspend_always initial_suspend() noexcept { return {}; }
  std::suspend_always final_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception() { failure_ = std::current_exception(); }

  std::suspend_always await_transform(RoutineWait wait) {
    wait_ = std::move(wait);
    return {};
  }

  struct ChildAwaiter : std::suspend_always {
    void await_resume() const { parent->TakeBackFromChild(); }
    promise_type* parent;
  };
  ChildAwaiter await_transform(FrameRoutine child) {
    child_ = std::move(child);
    return {{}, this};
  }

 private:
  friend FrameRoutine;
  friend RunningRoutine;

  // Runs this routine, or the child that it awaits, until one of them waits or this one ends.
  void Run(const bool& stopped);
  const RoutineWait& Wait() const;  // of the innermost child
  void TakeBackFromChild();

  RoutineWait wait_;
  FrameRoutine child_{nullptr};
  std::exception_ptr failure_;
};

// Asks once a frame, the first time at once.
template <class Condition>
FrameRoutine Until(Condition holds) {
  while (!holds()) co_await NextFrame();
}

}  // namespace vorn
