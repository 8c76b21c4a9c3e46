// What the session asks of the interface. As it stands nothing is on the screen.
#pragma once

#include <functional>
#include <string>

#include "records/forward.h"

namespace vorn {

struct SessionPorts {
  std::function<bool()> hasDialog = [] { return false; };
  std::function<bool()> hasBlockingDialog = [] { return false; };
  std::function<bool()> hasOpenPrompt = [] { return false; };
  std::function<bool()> isChatting = [] { return false; };  // and not to be disturbed
  // Calls `done` once it is over. False if it can't be shown now; then `done` is not called.
  std::function<bool(const config::DialogScript&, std::function<void()> done)> showDialogue =
      [](const config::DialogScript&, const std::function<void()>&) { return false; };

  std::function<bool()> curtainCovers = [] { return false; };  // it is down, or coming down
  // For reports: which curtain there is and what it does. Empty without one.
  std::function<std::string()> describeCurtain = [] { return std::string(); };
};

}  // namespace vorn
