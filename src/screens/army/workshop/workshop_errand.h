// The troop for which the player was sent to the workshop. If he goes there soon, it begins with
// that one.
#pragma once

#include "records/forward.h"

namespace vorn::WorkshopErrand {

void Send(const config::TroopUpgradePath& line);
const config::TroopUpgradePath* Take();  // null if there is none, or it was long ago

}  // namespace vorn::WorkshopErrand
