// An X server without a monitor, which is the process's display while this lives.
#pragma once

#include <sys/types.h>

#include <filesystem>
#include <string>

#include "engine/drawing/textures/image.h"

namespace vorn {

class VirtualDisplay {
 public:
  VirtualDisplay(int width, int height);
  ~VirtualDisplay();
  void End();  // now, whoever has a window there

  Image Screenshot() const;
  // What a user would do, as commands of xdotool on the window of that title once it shows. It
  // doesn't wait.
  void Do(const std::string& title, const std::string& commands) const;
  // Sends that window what a window manager would for a click on its close button.
  void AskToClose(const std::string& title) const;

 private:
  std::filesystem::path folder_;
  pid_t server_ = 0;
};

}  // namespace vorn
