// A player's points in the events that he plays alone, and what they earn on the totaliser.
#pragma once

#include <cstdint>

namespace vorn {

class ServedPlayer;

// To the event that runs; nothing without one. Grants each step that they reach.
void AddEventPoints(ServedPlayer& player, int32_t points);

}  // namespace vorn
