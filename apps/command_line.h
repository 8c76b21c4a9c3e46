// What all programs do alike. Each exits with 0 when it has done its work, with 1 when it failed,
// and with 2 when it was called wrongly.
#pragma once

#include <fmt/core.h>
#include <unistd.h>

#include <CLI/CLI.hpp>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <filesystem>
#include <iostream>
#include <stdexcept>
#include <string_view>

namespace vorn {

class WrongCall : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// Before binary data goes to the standard output. `advice` says what to do instead.
inline void RefuseTerminal(const char* advice) {
  if (::isatty(STDOUT_FILENO)) throw WrongCall(advice);
}

// Where the game keeps the player's files, by the XDG rules.
inline std::filesystem::path DefaultDataFolder() {
  const char* const data = std::getenv("XDG_DATA_HOME");
  const char* const home = std::getenv("HOME");
  if (data && data[0] == '/') return std::filesystem::path(data) / "ostvale";
  if (home && home[0] == '/') return std::filesystem::path(home) / ".local/share/ostvale";
  throw WrongCall("there is no home folder; name another with --data");
}

// Reads the arguments, then calls `work`, which gives the exit status or throws.
template <class Work>
int RunProgram(std::string_view name, CLI::App& app, int argc, char** argv, Work work) {
  try {
    app.parse(argc, argv);
    const int status = work();
    if (!std::cout.flush() || std::fflush(stdout) != 0 || std::ferror(stdout)) {
      throw std::runtime_error("can't write to the standard output");
    }
    return status;
  } catch (const CLI::ParseError& error) {
    return app.exit(error) == 0 ? 0 : 2;  // 0 after --help
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}: {}\n", name, error.what());
    return dynamic_cast<const WrongCall*>(&error) ? 2 : 1;
  }
}

}  // namespace vorn
