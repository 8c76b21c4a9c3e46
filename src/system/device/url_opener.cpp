#include "system/device/url_opener.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cctype>
#include <cstring>
#include <string_view>
#include <utility>

#include "foundation/logging/logger.h"

namespace vorn {
namespace {

// What begins like "https:" can be taken neither for an option nor for a path.
bool HasScheme(std::string_view url) {
  const size_t colon = url.find(':');
  if (colon == std::string_view::npos || !std::isalpha(static_cast<unsigned char>(url[0]))) {
    return false;
  }
  return std::ranges::all_of(url.substr(0, colon), [](unsigned char letter) {
    return std::isalnum(letter) || letter == '+' || letter == '-' || letter == '.';
  });
}

// Gives 0, or the number of the error. A browser stays open for long: it must neither hold the
// game's files and ports nor end with a Ctrl-C that is meant for the game.
int StartApart(pid_t& process, const std::string& program, const std::string& argument) {
  posix_spawn_file_actions_t files;
  ::posix_spawn_file_actions_init(&files);
  ::posix_spawn_file_actions_addopen(&files, STDIN_FILENO, "/dev/null", O_RDONLY, 0);
  ::posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);
  posix_spawnattr_t attributes;
  ::posix_spawnattr_init(&attributes);
  ::posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID);

  const char* const arguments[] = {program.c_str(), argument.c_str(), nullptr};
  const int error = ::posix_spawnp(&process, program.c_str(), &files, &attributes,
                                   const_cast<char* const*>(arguments), environ);
  ::posix_spawnattr_destroy(&attributes);
  ::posix_spawn_file_actions_destroy(&files);
  return error;
}

}  // namespace

// A mail's address holds what the player wrote, so none is logged.
bool UrlOpener::Open(const std::string& url) {
  if (!HasScheme(url)) {
    Logger::WarnCh(LogChannels::Plugins, "Won't open an address without a scheme");
    failed_.push_back(url);
    return false;
  }
  pid_t process = 0;
  if (const int error = StartApart(process, program_, url)) {
    Logger::WarnCh(LogChannels::Plugins, "Can't start", program_ + ":", std::strerror(error));
    failed_.push_back(url);
    return false;
  }
  running_.push_back({process, url});
  return true;
}

std::vector<std::string> UrlOpener::Update() {
  std::erase_if(running_, [this](const Running& each) {
    int status = 0;
    if (::waitpid(each.process, &status, WNOHANG) == 0) return false;
    if (status != 0) {
      Logger::WarnCh(LogChannels::Plugins, program_, "couldn't open an address");
      failed_.push_back(each.url);
    }
    return true;
  });
  return std::exchange(failed_, {});
}

}  // namespace vorn
