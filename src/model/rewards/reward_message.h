// What the player is told when a reward arrives without a picture. The demo's dialogs show it with
// one, so no screen asks for this yet.
#pragma once

#include <string>

#include "records/forward.h"

namespace vorn {

struct QueryEnv;

// The reward's own message, or else the usual one for its kind; empty when there is neither.
std::string GetRewardMessage(const QueryEnv& env, const config::BaseReward& reward);

}  // namespace vorn
