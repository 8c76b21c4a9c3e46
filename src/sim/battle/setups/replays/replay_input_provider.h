// Hands recorded inputs over on the ticks on which they once came. It serves a replay, and also the
// world of an interrupted battle until that has caught up.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "sim/battle/inputs/input_provider.h"

namespace vorn {

class ReplayInputProvider : public InputProvider {
 public:
  // The recording lasts as long as the world.
  explicit ReplayInputProvider(std::span<const model::PlayerInputTO> recorded);

  // Lets the world begin three seconds before the first input.
  void InitialEntitiesPopulated() override;
  InputList GetInputs(uint32_t tickNumber) override;

 protected:
  // Takes nothing but an end, and that only if the recording has none to come: it would never stop.
  void AddInput(model::PlayerInputTO& input) override;

 private:
  uint32_t startTick_ = 0;
  std::vector<const model::PlayerInputTO*> byTick_;  // those of one tick in their recorded order
  std::vector<const model::PlayerInputTO*> handedOver_;
  model::PlayerInputTO* addedEnd_ = nullptr;
};

}  // namespace vorn
