// Whether the user's workshop can work on a troop.
#pragma once

#include "records/forward.h"

namespace vorn {

bool IsWorkshopUnderConstruction();  // meanwhile it counts as none
bool IsWorkshopFree();
// Whether it takes a better one than the user has to forge that troop's next weapon.
bool IsWorkshopTooLowFor(const config::TroopTemplate& troop);

}  // namespace vorn
