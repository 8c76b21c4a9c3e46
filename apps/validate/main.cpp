// The battle validator as a program. Standard output carries nothing but its responses.
#include <fmt/core.h>

#include <CLI/CLI.hpp>
#include <exception>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <stdexcept>
#include <string>

#include "config/game_data.h"
#include "foundation/logging/console_logger.h"
#include "foundation/logging/logger.h"
#include "sim/battle/validation/battle_validator.h"
#include "sim/battle/validation/validation_stream.h"
#include "system/files/packaged_resources.h"
#include "system/memory/keep_freed_memory.h"

namespace {

struct Arguments {
  std::string resources = vorn::PackagedResourcesPath();
  std::string in, out;  // empty: the standard streams
  unsigned threads = 1;
  bool verbose = false;
  vorn::ValidatorOptions options;
};

// Stays closed for an empty path.
template <class File>
File Open(const std::string& path) {
  File file;
  if (!path.empty()) file.open(path, std::ios::binary);
  if (!file) throw std::runtime_error("can't open " + path);
  return file;
}

void Serve(const Arguments& arguments) {
  const auto data =
      vorn::GameData::FromBytes(vorn::Folder(arguments.resources).ReadRequired("gameconfig"));
  vorn::BattleValidator validator(*data, arguments.options);
  auto in = Open<std::ifstream>(arguments.in);
  auto out = Open<std::ofstream>(arguments.out);
  const vorn::ValidationStreams streams{in.is_open() ? in : std::cin,
                                        out.is_open() ? out : std::cout, std::cerr};
  const bool bare = std::filesystem::is_regular_file(arguments.in) && vorn::HoldsBareRequest(in);
  const bool served = bare ? ServeBareRequest(validator, streams)
                           : ServeValidations(validator, streams, arguments.threads);
  if (!served) throw std::runtime_error("a stream broke off");
}

}  // namespace

int main(int argc, char** argv) {
  CLI::App app(
      "Fights recorded battles again. Reads ValidatorRequests and writes a ValidatorResponse for "
      "each, in order, every message after its length as a varint.");
  Arguments arguments;
  app.add_option("--threads", arguments.threads, "How many battles run at once")
      ->check(CLI::Range(1, 1024));
  app.add_option("--in", arguments.in,
                 "Reads this file. It may also hold one request without a length, which is "
                 "answered likewise");
  app.add_option("--out", arguments.out, "Writes this file");
  app.add_option("--resources", arguments.resources, "The folder with the default game config")
      ->capture_default_str();
  app.add_option("--app-version", arguments.options.appVersion, "For the first line of each log");
  app.add_flag("--verbose", arguments.verbose, "Logs every step to standard error");
  CLI11_PARSE(app, argc, argv);

  static vorn::ConsoleLogger toStandardError(vorn::LogLevel::Debug);
  vorn::Logger::Init({});
  if (arguments.verbose) {
    vorn::Logger::Init({&toStandardError});
    arguments.options.systemLog.sink = [](const auto& line) { fmt::print(stderr, "{}\n", line); };
  }
  vorn::KeepFreedMemory();
  std::ios::sync_with_stdio(false);
  std::cin.tie(nullptr);  // one thread reads while another writes

  try {
    Serve(arguments);
    return 0;
  } catch (const std::exception& error) {
    fmt::print(stderr, "validate: {}\n", error.what());
    return 1;
  }
}
