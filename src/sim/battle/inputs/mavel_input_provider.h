// The inputs of a battle that is being played: each takes effect at the next hand-over, and is
// stamped with that tick.
#pragma once

#include <vector>

#include "sim/battle/inputs/input_provider.h"

namespace vorn {

class MavelInputProvider : public InputProvider {
 public:
  InputList GetInputs(uint32_t tickNumber) override;

 protected:
  void AddInput(model::PlayerInputTO& input) override;

 private:
  std::vector<model::PlayerInputTO*> pending_;
  std::vector<const model::PlayerInputTO*> handedOver_;
};

}  // namespace vorn
