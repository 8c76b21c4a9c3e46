// Buys off the rest of the squad's tired troops, all at once.
#pragma once

#include <cstdint>

namespace vorn {

class ShuttleWidget;

namespace BattleSetupPayToSkip {

int32_t GetReturnTimeCost(const ShuttleWidget& squad);  // in premium currency
void Clicked(ShuttleWidget& squad);

}  // namespace BattleSetupPayToSkip
}  // namespace vorn
