// What the session asks of the interface. As it stands nothing is on the screen.
#pragma once

#include <functional>
#include <string>

namespace vorn {

struct SessionPorts {
  std::function<bool()> hasDialog = [] { return false; };
  std::function<bool()> hasBlockingDialog = [] { return false; };
  std::function<bool()> hasOpenPrompt = [] { return false; };

  std::function<bool()> curtainCovers = [] { return false; };  // it is down, or coming down
  // For reports: which curtain there is and what it does. Empty without one.
  std::function<std::string()> describeCurtain = [] { return std::string(); };
};

}  // namespace vorn
