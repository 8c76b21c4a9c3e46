// The console with the game's own menu and keys, hidden at first. Once it is there, later calls do
// nothing.
#pragma once

namespace vorn {

void StartDebugConsole(bool isEditor);  // whether keys may be bound

}  // namespace vorn
