// The experience of a raid. Its buildings are so strong that they have several health bars, and
// each bar that an attack breaks may pay its share.
#pragma once

#include <cstdint>

namespace vorn {

class TileWorld;

// `remainingXp` is what CalculateRemainingXp gave when the castle fell. The sum may be negative.
int32_t CalculateRaidXp(const TileWorld& world, bool attackerWon, int32_t remainingXp);

// That of the buildings which are about to fall with the castle and have not lost a bar.
int32_t CalculateRemainingXp(const TileWorld& world);

}  // namespace vorn
