#include "sim/world/tile_task.h"

#include "sim/world/entity/tile_entity.h"

namespace vorn {
namespace {

// Lets one tick of the wait pass.
bool IsOver(TickRoutine::promise_type::Wait& wait, float deltaTime) {
  if (float* secondsLeft = std::get_if<float>(&wait)) {
    if (!(*secondsLeft > 0)) return true;
    *secondsLeft -= deltaTime;
    return false;
  }
  if (TickRoutine* inner = std::get_if<TickRoutine>(&wait)) return inner->Step(deltaTime);
  if (const TileTask** task = std::get_if<const TileTask*>(&wait)) return (*task)->Ended();
  return true;
}

}  // namespace

bool TickRoutine::Step(float deltaTime) {
  promise_type::Wait& wait = handle_.promise().wait;
  if (!IsOver(wait, deltaTime)) return false;
  wait = kNextTick;
  handle_.resume();
  return handle_.done();
}

bool TileTask::Tick() {
  if (entity_.IsRemoved()) ended_ = true;
  // Waits go by the world's time, however slowly the entity ticks.
  if (!ended_ && routine_->Step(entity_.World().TickDeltaTime())) ended_ = true;
  if (ended_) routine_.reset();
  return ended_;
}

TileTask& WorldTasksRunner::Start(const TileEntity& entity, TickRoutine routine) {
  return *tasks_.emplace_back(&World().New<TileTask>(entity, std::move(routine), this));
}

void WorldTasksRunner::Tick(float) {
  // By index: a task that is started meanwhile takes its first step as well.
  for (size_t i = 0; i < tasks_.size(); ++i) tasks_[i]->Tick();
  std::erase_if(tasks_, [](const TileTask* task) { return task->Ended(); });
}

}  // namespace vorn
