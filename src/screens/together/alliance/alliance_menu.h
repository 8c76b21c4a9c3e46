// The one way into the screens of alliances: which of them it is depends on the player.
#pragma once

namespace vorn {

void GoToAllianceMenu();

// He has applied to one, which hasn't answered yet.
bool IsWaitingForAlliance();

}  // namespace vorn
