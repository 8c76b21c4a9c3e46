// Shows what the game itself shows seldom, or never yet.
#pragma once

namespace vorn {

void ShowBattleResult();  // in its other look, of the battle or replay that has just ended
void ShowStoneUsed();
void ShowTooltips();  // all of the present screen, one after another

// ---- News ----
void AddTestToast();
void RemoveToasts();
void ShowDebugMessages();  // all that the live config has

}  // namespace vorn
