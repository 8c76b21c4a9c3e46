// How the WorldView drives its world: a tick in each fixed step, and the pace of those steps.

#include <algorithm>

#include "engine/scene/scene.h"
#include "foundation/time/world_time.h"
#include "sim/battle/battle_director.h"
#include "sim/world/tile_world.h"
#include "view/effects/world_view_filter.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

// An eighth of the way in each frame, and the rest at once when that changes nothing any more.
float EasedTime(float current, float target) {
  const float next = current + (target - current) * 0.125f;
  return next == current ? target : next;
}

bool IsHardLimitEngaged(const TileWorld* world) {
  return world && world->BattleDirector() && world->BattleDirector()->IsHardLimitEngaged();
}

}  // namespace

// A tick is always as long, whatever the step: only so does a battle go the same way at any pace.
void WorldView::OnFixedStep() {
  if (!ready_ || debugPaused) return;
  Service<WorldViewFilter>().Tick();
  world_->Tick(Constants::WORLD_DELTA_TIME);
}

// The entities' tick rate stretches the step as it does the time, so that a technique slows the
// animations and not the ticks.
void WorldView::OnFrame() {
  if (!ready_) return;
  const float entityTickRate = world_->EntityTickRate();
  if (entityTickRate != previousEntityTickRate_ || HasHardTimeLimitBeenEngaged()) {
    RecalculateTickRate();
    previousEntityTickRate_ = entityTickRate;
  }
  if (!allowTimeManagement) return;

  const bool paused = world_->Paused();
  const float timeScale = paused ? pauseTickRate_ : tickRate_ * entityTickRate;
  const float step = Constants::WORLD_DELTA_TIME * (paused ? pauseTickRate_ : entityTickRate);
  FrameClock& clock = SceneClock();
  if (clock.timeScale == timeScale) return;
  clock.timeScale = EasedTime(clock.timeScale, timeScale);
  clock.fixedDeltaTime = EasedTime(clock.fixedDeltaTime, step);
}

void WorldView::AddTickRateMultiplier(TickRateModifier kind, float amount) {
  tickRateModifiers_[kind] = amount;
  RecalculateTickRate();
}

void WorldView::RemoveTickRateMultiplier(TickRateModifier kind) {
  tickRateModifiers_.erase(kind);
  RecalculateTickRate();
}

void WorldView::RemoveAllTickRateMultipliers() {
  tickRateModifiers_.clear();
  RecalculateTickRate();
}

void WorldView::RevertTickRate() {
  RemoveAllTickRateMultipliers();
  SceneClock().timeScale = 1;
}

bool WorldView::HasHardTimeLimitBeenEngaged() const {
  return tickRate_ < 1 && IsHardLimitEngaged(world_);
}

// A modifier doesn't compound with an entity tick rate that goes the same way.
void WorldView::RecalculateTickRate() {
  const float entityTickRate = world_ ? world_->EntityTickRate() : 1;
  float speedUp = 1, slowDown = 1;
  for (const auto& [kind, factor] : tickRateModifiers_) {
    if (factor > 1) {
      speedUp = std::max(speedUp, factor / std::max(entityTickRate, 1.0f));
    } else {
      slowDown = std::min(slowDown, factor / std::min(entityTickRate, 1.0f));
    }
  }
  tickRate_ = speedUp * slowDown;
  if (HasHardTimeLimitBeenEngaged()) tickRate_ = 1;
}

}  // namespace vorn
