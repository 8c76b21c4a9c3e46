// Cuts what a client has sent to what a client may send. Every batch passes here before anything
// else reads it, since much of it gets to other players. Nothing is refused for its length: that
// would restart the game, also of an honest player whose config is of last week.
#pragma once

#include <cstdint>

#include "records/forward.h"

namespace vorn {

class GameData;

void LimitRequests(const GameData& data, int64_t nowMs, commands::BatchReq& batch);

}  // namespace vorn
