// The player chooses his avatar.
#pragma once

#include "records/forward.h"

namespace vorn {

class OnlineState;

namespace SetPersonalFlagCommand {
void CreateAndEnqueue(OnlineState& online, const config::PersonalFlag& flag);
}

}  // namespace vorn
