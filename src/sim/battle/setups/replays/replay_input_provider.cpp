/*
 * Keeps pointers to the recorded inputs, sorted once by tick, and finds those of a tick by binary
 * search. No cursor is kept between calls, so a world may begin at any tick.
 */
#include "sim/battle/setups/replays/replay_input_provider.h"

#include <algorithm>
#include <utility>

#include "records/net/model.h"
#include "sim/world/tile_world.h"

namespace vorn {
namespace {

using Input = model::PlayerInputTO;

constexpr uint32_t kLeadInTicks = 30;

bool IsEnd(const Input* input) {
  return input->type == Input::Type::Ended;
}

auto FirstFrom(const std::vector<const Input*>& byTick, uint32_t tickNumber) {
  return std::partition_point(byTick.begin(), byTick.end(),
                              [=](const Input* input) { return input->tickNumber < tickNumber; });
}

}  // namespace

ReplayInputProvider::ReplayInputProvider(std::span<const Input> recorded) {
  if (recorded.empty()) return;
  for (const Input& input : recorded) byTick_.push_back(&input);
  std::stable_sort(byTick_.begin(), byTick_.end(),
                   [](const Input* a, const Input* b) { return a->tickNumber < b->tickNumber; });
  // The tick is unsigned, so the maximum is taken before the subtraction: a first input on tick
  // 100 gives 70, and one on tick 12 gives 30 - 30 = 0 instead of wrapping round.
  startTick_ = std::max(byTick_.front()->tickNumber, kLeadInTicks) - kLeadInTicks;
}

void ReplayInputProvider::InitialEntitiesPopulated() {
  World().SetTickNumber(startTick_);
}

InputList ReplayInputProvider::GetInputs(uint32_t tickNumber) {
  handedOver_.clear();
  for (auto next = FirstFrom(byTick_, tickNumber);
       next != byTick_.end() && (*next)->tickNumber == tickNumber; ++next) {
    handedOver_.push_back(*next);
  }
  // An added end takes the tick that hands it over, and the exchange sees to it that this happens
  // once.
  if (addedEnd_) {
    addedEnd_->tickNumber = tickNumber;
    handedOver_.push_back(std::exchange(addedEnd_, nullptr));
  }
  return handedOver_;
}

void ReplayInputProvider::AddInput(Input& input) {
  // The search starts at the current tick, so an end recorded for an earlier tick doesn't keep the
  // new one out.
  if (IsEnd(&input) &&
      std::none_of(FirstFrom(byTick_, World().TickNumber()), byTick_.cend(), IsEnd)) {
    addedEnd_ = &input;
  }
}

}  // namespace vorn
