#include "sim/battle/inputs/mavel_input_provider.h"

#include "records/net/model.h"
#include "sim/world/tile_world.h"

namespace vorn {

void MavelInputProvider::AddInput(model::PlayerInputTO& input) {
  input.tickNumber = World().TickNumber();
  pending_.push_back(&input);
}

InputList MavelInputProvider::GetInputs(uint32_t tickNumber) {
  // One that was added after the last hand-over, but still in its tick, bears that tick's number.
  for (model::PlayerInputTO* input : pending_) input->tickNumber = tickNumber;
  handedOver_.assign(pending_.begin(), pending_.end());
  pending_.clear();
  return handedOver_;
}

}  // namespace vorn
