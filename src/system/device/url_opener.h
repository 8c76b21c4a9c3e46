// Opens web pages, store pages and "mailto:" addresses in the programs that the user has for them.
// Addresses come from config and texts, so no shell ever sees one.
#pragma once

#include <sys/types.h>

#include <string>
#include <utility>
#include <vector>

namespace vorn {

class UrlOpener {
 public:
  // The program gets the address as its only argument. What it has opened outlives the game.
  explicit UrlOpener(std::string program = "xdg-open") : program_(std::move(program)) {}

  // Doesn't wait. False, and logged, for an address without a scheme or a program that won't start.
  bool Open(const std::string& url);

  // Once a frame: takes note of the programs that have ended, and logs those that failed. Gives the
  // addresses that couldn't be opened since the last time.
  std::vector<std::string> Update();
  bool IsBusy() const { return !running_.empty(); }

 private:
  struct Running {
    pid_t process;
    std::string url;
  };

  std::string program_;
  std::vector<Running> running_;
  std::vector<std::string> failed_;
};

}  // namespace vorn
