// Plays the game in a window or, without a display, as far as a picture of the home base.
#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <utility>

namespace vorn {

struct PlayRequest {
  std::filesystem::path data;
  std::pair<int, int> size{1280, 720};
  bool fitsDisplay = true;  // or it is smaller
  bool offline = false;
  bool verbose = false;
  bool console = false;
  std::string link;  // by which it is opened

  // A gateway that runs already; without a host the game starts its own on that port.
  std::string host;
  uint16_t port = 7443;
  std::filesystem::path trust;  // empty: the certificate of the gateway in the data folder
};

// Gives the exit status, or throws.
int Play(const PlayRequest& request);

}  // namespace vorn
