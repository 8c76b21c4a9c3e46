// What the player might do better next time, in a sentence.
#pragma once

#include <string>

namespace vorn {

class BattleDirector;

std::string GetDefeatAdvice(const BattleDirector& director);  // of an attack that he has lost

}  // namespace vorn
