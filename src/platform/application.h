// The scene's service through which screens and outside services reach the application as a whole.
// Start-up fills it; in a tool nothing restarts and nothing quits.
//
//   Service<Application>().restartWithTransition();
#pragma once

#include <functional>

namespace vorn {

struct Application {
  // Both return at once. The session ends on the next frame, and start-up begins again.
  std::function<void()> restart = [] {};
  std::function<void()> restartWithTransition = [] {};  // once the server has what is queued

  // As if the player had closed the window.
  std::function<void()> quit = [] {};

  // It has come back from a pause that was too short for a restart. For a store that also sells
  // outside the game, which the stand-in doesn't.
  bool resumeWithoutRestartHasOccurred = false;
};

}  // namespace vorn
