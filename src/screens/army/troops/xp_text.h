// How far a troop is on its way to the next level, in the words of every battle: "XP: 20 / 100".
#pragma once

#include <cstdint>
#include <string>

namespace vorn {

std::string GetXpText(int32_t xp, int32_t required);

}  // namespace vorn
