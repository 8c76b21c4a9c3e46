// The battle validator as a program. Standard output carries nothing but its responses.
#include <fmt/core.h>
#include <sys/stat.h>
#include <unistd.h>

#include <fstream>
#include <iostream>
#include <stdexcept>
#include <string>

#include "command_line.h"
#include "config/game_data.h"
#include "foundation/logging/console_logger.h"
#include "foundation/logging/logger.h"
#include "sim/battle/validation/battle_validator.h"
#include "sim/battle/validation/validation_stream.h"
#include "system/files/packaged_resources.h"
#include "system/memory/keep_freed_memory.h"

namespace {

using namespace vorn;

// The command line parser fills this through the references that main hands out, so it must live
// until the program has run. SetUpLogs adds to `options` before Serve builds the validator from
// them.
struct Arguments {
  std::string resources = PackagedResourcesPath();
  std::string in, out;  // empty: the standard streams
  unsigned threads = 1;
  bool verbose = false;
  ValidatorOptions options;
};

// By whatever name, link or redirection.
bool ReadsItsOwnOutput(const Arguments& arguments) {
  // An empty path stands for a standard stream, which is asked by its descriptor. A failed stat,
  // as for an output file that doesn't exist yet, gives false, and so do pipes and terminals,
  // since only regular files can be overwritten in this way.
  const auto isFile = [](const std::string& path, int otherwise, struct stat& file) {
    const int failed = path.empty() ? ::fstat(otherwise, &file) : ::stat(path.c_str(), &file);
    return !failed && S_ISREG(file.st_mode);
  };
  struct stat in, out;
  // Device and inode together identify a file, so a hard link or symbolic link matches its target
  // although the paths differ. The && also keeps `in` and `out` from being compared before both
  // have been filled.
  return isFile(arguments.in, STDIN_FILENO, in) && isFile(arguments.out, STDOUT_FILENO, out) &&
         in.st_dev == out.st_dev && in.st_ino == out.st_ino;
}

// Has to run before Serve: opening the output truncates it, and the requests would be gone if both
// were one file.
void CheckStreams(const Arguments& arguments) {
  if (ReadsItsOwnOutput(arguments)) throw WrongCall("the responses would overwrite the requests");
  if (arguments.out.empty()) {
    RefuseTerminal(
        "it waits for ValidatorRequests on standard input and answers in binary, so not on a "
        "terminal. Try: ./run battle --request | ./run validate > response");
  }
  if (arguments.in.empty() && ::isatty(STDIN_FILENO)) {
    fmt::print(stderr, "validate: it waits for ValidatorRequests on standard input; Ctrl-D ends\n");
  }
}

void SetUpLogs(Arguments& arguments) {
  // Static because the logger is given its address, which must stay valid after this function
  // returns.
  static ConsoleLogger toStandardError(LogLevel::Debug);
  Logger::Init({});
  if (!arguments.verbose) return;
  Logger::Init({&toStandardError});
  arguments.options.trace = true;
  arguments.options.systemLog.sink = [](const auto& line) { fmt::print(stderr, "{}\n", line); };
}

// Stays closed for an empty path.
template <class File>
File Open(const std::string& path) {
  File file;
  if (!path.empty()) file.open(path, std::ios::binary);
  // A stream that was never opened has no error flag, so an empty path passes this test, while a
  // failed open sets the flag and throws.
  if (!file) throw std::runtime_error("can't open " + path);
  return file;
}

void Serve(const Arguments& arguments) {
  const auto data = GameData::FromBytes(Folder(arguments.resources).ReadRequired("gameconfig"));
  BattleValidator validator(*data, arguments.options);
  // The files are opened only after the config has loaded, so an exception up there leaves an
  // existing output file as it was.
  auto in = Open<std::ifstream>(arguments.in);
  auto out = Open<std::ofstream>(arguments.out);
  const ValidationStreams streams{in.is_open() ? in : std::cin, out.is_open() ? out : std::cout,
                                  std::cerr};
  const Served served = ServeValidations(validator, streams, arguments.threads);
  if (out.is_open()) out.close();  // some file systems only tell now that they are full
  // A failed close sets the stream's error flag, which `!out` sees. When the responses go to
  // standard output, `out` was never opened and has no error, so only `served` decides.
  if (served == Served::ResponsesNotWritten || !out) {
    throw std::runtime_error("the responses could not be written");
  }
  if (served == Served::RequestsBrokeOff) {
    throw std::runtime_error("the requests could not be read to their end");
  }
}

}  // namespace

int main(int argc, char** argv) {
  CLI::App app(
      "Fights recorded battles again. Reads ValidatorRequests and writes a ValidatorResponse for "
      "each, in order, every message after its length as a varint. A single request may come "
      "without a length, and is answered likewise.");
  Arguments arguments;
  app.add_option("--threads", arguments.threads, "How many battles run at once")
      ->check(CLI::Range(1, 1024));
  app.add_option("--in", arguments.in, "Reads this file");
  app.add_option("--out", arguments.out, "Writes this file");
  app.add_option("--resources", arguments.resources, "The folder with the default game config")
      ->capture_default_str();
  app.add_option("--app-version", arguments.options.appVersion, "For the first line of each log");
  app.add_flag("--verbose", arguments.verbose, "Logs every step to standard error");

  KeepFreedMemory();
  // Must come before the first input or output on the standard streams; afterwards its effect is
  // up to the implementation.
  std::ios::sync_with_stdio(false);
  std::cin.tie(nullptr);  // one thread reads while another writes
  return RunProgram("validate", app, argc, argv, [&] {
    CheckStreams(arguments);
    SetUpLogs(arguments);
    Serve(arguments);
    return 0;
  });
}
