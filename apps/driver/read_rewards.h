// Rewards as a script names them: "gold 500 boost sunfall 2 troop lum-prism".
#pragma once

#include <vector>

#include "driver/script.h"
#include "records/box.h"
#include "records/config/reward.h"

namespace vorn {

// All that is left of the step, linked to the game's config.
std::vector<veskel::Box<config::BaseReward>> ReadRewards(Step& step);

}  // namespace vorn
