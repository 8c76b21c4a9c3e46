// Chance for what need not be repeatable: which remark a unit makes, which avatar a new player
// gets. Never for the simulation.
#pragma once

#include <cstdint>

namespace vorn {

// From `min` up to, not including, `max`; `min` when there is nothing between them.
int32_t GlobalRandomInteger(int32_t min, int32_t max);

// Makes the calling thread's draws repeatable.
void SeedGlobalRandom(uint32_t seed);

}  // namespace vorn
