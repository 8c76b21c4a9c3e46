// Behaviour that takes many ticks of a world, written as one routine. (The client's, which go by
// frames, are FrameRoutines.)
//
//   TickRoutine Villager::Errand() {
//     co_yield WalkTo(well);  // another routine, to its end
//     co_yield 1.5f;          // seconds of the world's time
//     co_yield kNextTick;
//     co_yield task;          // until a task that somebody else runs has ended
//   }
//
// What is waited for takes its first step in the next tick; the routine goes on in the tick in
// which that ends. Pass arguments by value: a routine outlives the call that made it.
#pragma once

#include <coroutine>
#include <optional>
#include <utility>
#include <variant>
#include <vector>

#include "sim/world/tile_world_component.h"

namespace vorn {

class TileEntity;
class TileTask;

inline constexpr std::monostate kNextTick;

class [[nodiscard]] TickRoutine {
 public:
  struct promise_type;

  TickRoutine(TickRoutine&& other) noexcept : handle_(std::exchange(other.handle_, nullptr)) {}
  TickRoutine& operator=(TickRoutine&& other) noexcept {
    std::swap(handle_, other.handle_);
    return *this;
  }
  ~TickRoutine() {
    if (handle_) handle_.destroy();
  }

  // Runs it for one tick, which lasts `deltaTime` seconds. True when it has come to its end.
  bool Step(float deltaTime);

 private:
  explicit TickRoutine(std::coroutine_handle<promise_type> handle) : handle_(handle) {}

  std::coroutine_handle<promise_type> handle_;
};

struct TickRoutine::promise_type {
  // What it waits for: the next tick, seconds, an inner routine, or a task.
  using Wait = std::variant<std::monostate, float, TickRoutine, const TileTask*>;

  // Declared, or gcc would fill `wait` from the routine's first argument as for any aggregate.
  promise_type() = default;

  TickRoutine get_return_object() { return TickRoutine(decltype(handle_)::from_promise(*this)); }
  std::suspend_always initial_suspend() noexcept { return {}; }
  std::suspend_always final_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception() { throw; }

  std::suspend_always yield_value(std::monostate) { return {}; }
  std::suspend_always yield_value(float seconds) { return WaitFor(seconds); }
  std::suspend_always yield_value(TickRoutine&& inner) { return WaitFor(std::move(inner)); }
  std::suspend_always yield_value(const TileTask& task) { return WaitFor(&task); }

  std::suspend_always WaitFor(Wait what) {
    wait = std::move(what);
    return {};
  }

  Wait wait;
};

// A routine that runs for an entity, and ends with it at the latest.
class TileTask {
 public:
  TileTask(const TileEntity& entity, TickRoutine routine, const void* parent)
      : entity_(entity), routine_(std::move(routine)), parent_(parent) {}

  // One step. Gives Ended().
  bool Tick();
  // May be called by the routine itself.
  void Stop() { ended_ = true; }
  bool Ended() const { return ended_; }
  const void* Parent() const { return parent_; }  // who started it

 private:
  const TileEntity& entity_;
  std::optional<TickRoutine> routine_;  // none once it has ended
  const void* parent_;
  bool ended_ = false;
};

// Runs the tasks that belong to the world rather than to a component of an entity.
class WorldTasksRunner : public TileWorldComponent {
 public:
  TileTask& Start(const TileEntity& entity, TickRoutine routine);
  void Tick(float deltaTime) override;

 private:
  std::vector<TileTask*> tasks_;
};

}  // namespace vorn
