// Questions about records, asked in the eyes of a player as the player is now.
#pragma once

#include "config/entities/query_env.h"

namespace vorn {

class PlayerProfile;

// Its texts are those of `Lang`.
QueryEnv GetQueryEnv(const PlayerProfile& player);

}  // namespace vorn
