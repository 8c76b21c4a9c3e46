// Whether the user's workshop can work on a troop.
#pragma once

namespace vorn {

bool IsWorkshopUnderConstruction();  // meanwhile it counts as none
bool IsWorkshopFree();

}  // namespace vorn
