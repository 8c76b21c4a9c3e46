// Buys off the rest of the squad's tired troops, all at once.
#pragma once

#include <cstdint>
#include <optional>

namespace vorn {

class ShuttleWidget;

namespace BattleSetupPayToSkip {

// In premium currency; none if nobody rests.
std::optional<int32_t> GetReturnTimeCost(const ShuttleWidget& squad);
void Clicked(const ShuttleWidget& squad);

}  // namespace BattleSetupPayToSkip
}  // namespace vorn
