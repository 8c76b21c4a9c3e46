// The orders in which the player can have troops listed. The numbers are stored on the device.
#pragma once

#include <cstdint>

namespace vorn {

enum class TroopSortType : uint8_t { Power, StarRating, Name_Alphabetical, Class_Alphabetical };

}  // namespace vorn
