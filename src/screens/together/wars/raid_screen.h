// Where a player goes on after a battle in a war.
#pragma once

namespace vorn {

// The war's own screen, over the field that he has left. Without one he travels home.
void ShowWarAfterBattle();

}  // namespace vorn
