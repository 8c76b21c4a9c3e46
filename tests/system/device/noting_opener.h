// A URL opener whose program only writes down its arguments, one a line.
#pragma once

#include <chrono>
#include <filesystem>
#include <string>
#include <thread>

#include "system/device/url_opener.h"
#include "system/files/temporary_folder.h"

namespace vorn {

class NotingOpener {
  TemporaryFolder folder_;

 public:
  NotingOpener() {
    folder_.Write("open", "#!/bin/sh\nprintf '%s\\n' \"$@\" >>\"$0.txt\"\n");
    std::filesystem::permissions(folder_.PathOf("open"), std::filesystem::perms::owner_all);
  }

  // Once all that were started have ended.
  std::string Opened() {
    for (; opener.IsBusy(); opener.Update())
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    return folder_.Read("open.txt").value_or("");
  }

  UrlOpener opener{folder_.PathOf("open")};
};

}  // namespace vorn
