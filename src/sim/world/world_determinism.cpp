/*
 * Takes a snapshot of the world's random state and draw count and later restores both.
 */
#include "sim/world/world_determinism.h"

#include "sim/world/tile_world.h"

namespace vorn {

void WorldDeterminism::PauseAndSaveDeterminism() {
  // A second pause must not overwrite the first snapshot with a later state.
  if (paused_) return;
  paused_ = true;
  savedRandState_ = World().random_.GetState();
  savedRandCount_ = World().random_.DrawCount();
  World().Trace("PauseAndSaveDeterminism", savedRandState_.seed);
}

void WorldDeterminism::ResumeDeterminism() {
  if (!paused_) return;
  World().Trace("ResumeDeterminism", savedRandState_.seed);
  paused_ = false;
  World().random_.SetState(savedRandState_);
  World().random_.SetDrawCount(savedRandCount_);
}

}  // namespace vorn
