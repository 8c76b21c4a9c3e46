// Plays one of the packaged battles from its recorded inputs and tells what happened.
#include <fmt/format.h>

#include <chrono>
#include <iostream>
#include <string>

#include "command_line.h"
#include "foundation/logging/console_logger.h"
#include "foundation/logging/logger.h"
#include "records/record.h"
#include "report.h"
#include "sim/battle/validation/packaged_battles.h"
#include "system/files/packaged_resources.h"

namespace {

using namespace vorn;

// As the validator and protoc read a single one.
void WriteAsRequest(validator::ReqValidateBattle battle) {
  // Asked first, before any part of the request goes to standard output.
  RefuseTerminal("a request is binary: send it to a file or to ./run validate");
  validator::ValidatorRequest request;
  request.type = validator::ValidatorReqRepType::ValidateBattle;
  request.validateBattle = std::move(battle);
  std::cout << veskel::ToBytes(request);
}

void Play(const GameData& data, const validator::ReqValidateBattle& request, bool withLog,
          bool verbose) {
  // Only the playing lies between the two readings: the caller has loaded the battle already, and
  // the log and the report are printed afterwards. The clock is steady, so a change of the
  // system's time can't distort the measure.
  const auto start = std::chrono::steady_clock::now();
  const auto battle = PlayRecordedBattle(data, request, {}, verbose);
  const auto took = std::chrono::steady_clock::now() - start;
  if (withLog) fmt::print("{}\n", battle->Result().debugInfo);
  fmt::print("{}", Report(*battle, took));
}

}  // namespace

int main(int argc, char** argv) {
  CLI::App app("Plays a battle of the demo game from its recorded inputs.");
  // Set before the options are declared, because capture_default_str notes the value of that
  // moment for the help text. Without arguments the battle is "big".
  std::string resources = PackagedResourcesPath(), name = "big";
  bool withLog = false, asRequest = false, verbose = false;
  app.add_option("battle", name, "Which one")->capture_default_str();
  app.add_flag("--log", withLog, "Also prints its determinism log");
  app.add_flag("--verbose", verbose, "Also prints the simulation's log, step by step");
  app.add_flag("--request", asRequest, "Doesn't play it, but writes it as the validator's input");
  app.add_option("--resources", resources, "The folder of the packaged resources")
      ->capture_default_str();

  return RunProgram("play_battle", app, argc, argv, [&] {
    // Static, so that it outlives this lambda: the logger is handed a bare pointer to it. Without
    // --verbose the list of handlers is empty.
    static ConsoleLogger console;
    Logger::Init(verbose ? std::vector<ILogHandler*>{&console} : std::vector<ILogHandler*>{});
    const PackagedBattles battles{Folder(resources)};
    // The battle is loaded either way, but as a request it isn't played, so --log has no effect
    // then.
    if (asRequest) {
      WriteAsRequest(battles.Load(name));
    } else {
      Play(battles.Data(), battles.Load(name), withLog, verbose);
    }
    return 0;
  });
}
