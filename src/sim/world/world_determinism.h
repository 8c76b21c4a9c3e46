// Lets a screen try something out on a live world, such as which target a troop would pick, without
// disturbing its chance: the draws between pause and resume are taken back. Nothing else is.
#pragma once

#include <cstdint>

#include "foundation/random/qv_random.h"
#include "sim/world/tile_world_component.h"

namespace vorn {

class WorldDeterminism : public TileWorldComponent {
 public:
  // Both between the same two ticks. Pauses don't nest.
  void PauseAndSaveDeterminism();
  void ResumeDeterminism();
  bool Paused() const { return paused_; }

 private:
  bool paused_ = false;
  QVRandom::State savedRandState_{};
  uint32_t savedRandCount_ = 0;
};

}  // namespace vorn
