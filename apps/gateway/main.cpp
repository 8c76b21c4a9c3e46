// Runs the stand-in for the game's servers until it is interrupted.
#include <signal.h>
#include <sys/stat.h>

#include "command_line.h"
#include "foundation/logging/console_logger.h"
#include "foundation/logging/logger.h"
#include "gateway/server/gateway.h"

namespace {

using namespace vorn;

void PrintRecoveryCode(const GatewayOptions& options, const std::string& clide, bool shutOut) {
  AccountStore accounts{Folder(options.data)};
  const auto code = accounts.IssueRecoveryCode(clide, options.now());
  if (!code) throw std::runtime_error("there is no account " + clide);
  if (shutOut) accounts.ShutOutDevices(clide);
  fmt::print("{}\n", *code);
}

std::unique_ptr<Gateway> Start(const GatewayOptions& options) {
  try {
    return std::make_unique<Gateway>(options);
  } catch (const std::system_error& error) {
    if (error.code() != std::errc::address_in_use) throw;
    throw std::runtime_error(fmt::format(
        "{}. Perhaps the game runs already; --port 0 takes any that is free", error.what()));
  }
}

void ServeUntilInterrupted(const GatewayOptions& options) {
  // Before any thread starts, so that none but this one gets them.
  sigset_t signals;
  sigemptyset(&signals);
  sigaddset(&signals, SIGINT);
  sigaddset(&signals, SIGTERM);
  pthread_sigmask(SIG_BLOCK, &signals, nullptr);

  const std::unique_ptr<Gateway> gateway = Start(options);
  // The game reads the first line, when it has started this program.
  fmt::print(
      "A stand-in for the game's servers is on localhost:{}, with downloads from {}\n"
      "Its accounts and its certificate are in {}. Ctrl-C ends it.\n{}\n",
      gateway->Port(), gateway->Content().Url(), options.data.string(), gateway->DescribeLive());
  std::fflush(stdout);
  int signal = 0;
  sigwait(&signals, &signal);
}

}  // namespace

int main(int argc, char** argv) {
  ::umask(077);  // what it writes is for its user alone
  CLI::App app(
      "A stand-in for the game's servers, for this machine only. It keeps what the client tells "
      "it, and is no guard against cheats.");
  GatewayOptions options{.port = 7443};
  std::string recover;
  app.add_option("--data", options.data,
                 "The folder for accounts and certificate; else ~/.local/share/ostvale/gateway");
  app.add_option("--port", options.port, "Downloads are on the next one; 0: any two that are free")
      ->check(CLI::Range(0, 65534))
      ->capture_default_str();
  app.add_option("--pace", options.pace, "Contests and events pass so many times as fast")
      ->check(CLI::Range(1, 10'000))
      ->capture_default_str();
  CLI::Option* const recovery =
      app.add_option("--recovery-code", recover,
                     "Only prints a code that lets another device into that account, once and "
                     "within a day")
          ->type_name("PLAYER_ID");
  bool shutOut = false;
  app.add_flag("--shut-out", shutOut, "And none that is in it now gets in again")->needs(recovery);

  bool quiet = false;
  app.add_flag("--quiet", quiet, "Logs only errors");

  return RunProgram("gateway", app, argc, argv, [&] {
    static ConsoleLogger log(/*toErrorFrom=*/LogLevel::Debug);
    // The model's account of each of its steps is left out.
    log.from = quiet ? LogLevel::Error : LogLevel::Log;
    Logger::Init({&log});
    // There the demo's client looks for the certificate.
    if (options.data.empty()) options.data = DefaultDataFolder() / "gateway";
    if (options.port != 0) options.contentPort = options.port + 1;
    if (recover.empty()) {
      ServeUntilInterrupted(options);
    } else {
      PrintRecoveryCode(options, recover, shutOut);
    }
    return 0;
  });
}
