// Asks the player for a few words, and posts them to the chat with a battle's replay.
#pragma once

#include <functional>

#include "records/forward.h"

namespace vorn {

// `onEnded`, which may be empty, hears whether it was posted; at once if it can't be shared.
void StartShareReplay(const model::BattleResultTO& battle,
                      std::function<void(bool shared)> onEnded = {});

}  // namespace vorn
