// What happened in a battle, in a few lines for people.
#pragma once

#include <chrono>
#include <string>

#include "sim/battle/validation/recorded_battle.h"

namespace vorn {

// `took` is how long this machine needed for it.
std::string Report(const RecordedBattle& finished, std::chrono::duration<double> took);

}  // namespace vorn
