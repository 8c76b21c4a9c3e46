// What can happen to a player between any two of his steps: something comes for him, the line or the
// program goes, a time runs out, somebody else acts, an operator publishes.
#pragma once

#include <functional>
#include <string>
#include <vector>

namespace vorn {

using Chance = std::function<int(int limit)>;  // from 0

// Steps for the driver, which suit what he is in the midst of.
std::vector<std::string> ThinkOfInterruption(const Chance& below);

}  // namespace vorn
