// Runs the stand-in for the game's servers until it is interrupted.
#include <signal.h>
#include <sys/stat.h>

#include <fmt/chrono.h>

#include "command_line.h"
#include "config/entities/building_tags.h"
#include "config/entities/entity_common.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/console_logger.h"
#include "foundation/logging/logger.h"
#include "gateway/server/gateway.h"
#include "records/config/lang.h"
#include "records/record.h"
#include "system/network/client_stream.h"
#include "system/network/listener.h"

namespace {

using namespace vorn;

// The first building with the castle's tag counts. A player without a layout and a layout without
// a castle read the same.
std::string DescribeCastle(const model::PlayerTO& player, const GameData& data) {
  if (!player.villageLayout) return "no castle";
  for (const config::LayoutEntity& entity : player.villageLayout->entities) {
    const config::BuildingTemplate* building = data.GetBuildingById(entity.entityId);
    if (HasTag(building, BuildingTags::Castle)) return fmt::format("castle {}", building->level);
  }
  return "no castle";
}

// Whether the game shows it, in some language, for a player who has no name yet.
bool StandsForNoName(const std::string& name, const Folder& resources) {
  const auto texts =
      veskel::FromBytes<langconfig::LangConfig>(resources.ReadRequired("langconfig"));
  // Null if the text is missing, and then no name stands for it.
  const auto* unnamed =
      Find(texts.translations, [](const auto& text) { return text.id == "hud-unnamed"; });
  return unnamed &&
         Find(unnamed->extensions, [&](const auto& wording) { return wording.value == name; });
}

// A name is no proof, and several may have it: the operator chooses among them.
std::string ListWhoIsCalled(const std::string& name, const GatewayOptions& options,
                            AccountStore& accounts) {
  const Folder resources(options.resources);
  const auto data = GameData::FromBytes(resources.ReadRequired("gameconfig"));
  // Worked out once, before the loop, for it reads and parses the texts of the game.
  const bool listsNameless = StandsForNoName(name, resources);
  std::string list;
  accounts.ForEach([&](const gateway::Account& account) {
    if (!account.player || !account.player->profile) return;
    const model::ProfileTO& profile = *account.player->profile;
    // A player without a name has an empty one here, while the operator sees the game's wording
    // for it. Asked for that wording, the list takes in the nameless too.
    if (profile.name != name && !(listsNameless && profile.name.empty())) return;
    // The time is in milliseconds and gmtime wants seconds: 86'400'000 becomes 86'400, which is
    // 1970-01-02. Each entry starts with a line break, so the list can follow a sentence, and an
    // empty list means that nobody matches.
    list += fmt::format("\n  {}  {}, last here on {:%F}", profile.clide,
                        DescribeCastle(*account.player, *data),
                        fmt::gmtime(static_cast<time_t>(profile.previousOnlineTime / 1000)));
  });
  return list;
}

void PrintRecoveryCode(const GatewayOptions& options, const std::string& player, bool shutOut) {
  AccountStore accounts{Folder(options.data)};
  const DateTime now = options.now();
  // What the operator typed is taken for an id first. Only when that gives no code is it looked up
  // as a name, to tell which ids there are to choose from. The lag is added to the present time,
  // so that the code is dated by the accounts' clock.
  const auto code = accounts.IssueRecoveryCode(player, now + accounts.FindClockLag(now));
  if (!code) {
    const std::string called = ListWhoIsCalled(player, options, accounts);
    throw std::runtime_error(called.empty()
                                 ? "there is no account " + player
                                 : "that is a name; give the id of one who has it:" + called);
  }
  // Comes after the code is issued, so that a mistyped id shuts nobody out.
  if (shutOut) accounts.ShutOutDevices(player);
  fmt::print("{}\n", *code);
}

// Two neighbours, for the game looks for the downloads on the next port.
std::pair<ReservedPort, ReservedPort> ReserveFreePorts() {
  for (int attempt = 1;; ++attempt) {
    ReservedPort first;
    try {
      // The first port is any free one, and this tries its neighbour, such as 50001 after 50000.
      // If that fails, the first is let go and a new pair is tried; the hundredth failure is
      // passed on.
      ReservedPort next(static_cast<uint16_t>(first.Port() + 1));
      return {std::move(first), std::move(next)};
    } catch (const SocketError&) {
      if (attempt == 100) throw;
    }
  }
}

std::unique_ptr<Gateway> Start(GatewayOptions options) {
  // Lives until this function returns, so the ports stay reserved while the gateway is made.
  std::optional<std::pair<ReservedPort, ReservedPort>> reserved;
  if (options.port == 0) options.port = reserved.emplace(ReserveFreePorts()).first.Port();
  // Holds for a chosen port as well, 7443 and 7444 by default, and is why --port ends at 65534.
  options.contentPort = options.port + 1;
  try {
    return std::make_unique<Gateway>(options);
  } catch (const std::system_error& error) {
    // Only a taken port gets the advice; other errors pass unchanged.
    if (error.code() != std::errc::address_in_use) throw;
    throw std::runtime_error(fmt::format(
        "{}. It needs {} for the calls and {} for the downloads. Perhaps the game runs already; "
        "--port 0 takes two that are free",
        error.what(), options.port, options.contentPort));
  }
}

void ServeUntilInterrupted(const GatewayOptions& options) {
  // Before any thread starts, so that none but this one gets them.
  sigset_t signals;
  sigemptyset(&signals);
  sigaddset(&signals, SIGINT);
  sigaddset(&signals, SIGTERM);
  // Blocked signals don't end the program but stay pending, so one that comes during the start is
  // still found by sigwait.
  pthread_sigmask(SIG_BLOCK, &signals, nullptr);

  const std::unique_ptr<Gateway> gateway = Start(options);
  // The game reads the first line, when it has started this program.
  fmt::print(
      "A stand-in for the game's servers is on localhost:{}, with downloads from {}\n"
      "Its accounts and its certificate are in {}. Ctrl-C ends it.\n{}\n",
      gateway->Port(), gateway->Content().Url(), options.data.string(), gateway->DescribeLive());
  // Into a pipe stdout is buffered, and the game would be left waiting for its line.
  std::fflush(stdout);
  int signal = 0;
  // Returning afterwards destroys the gateway in the ordinary way, which the default action of
  // these signals would not do.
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
  // Kept in a variable because --shut-out needs it and because its empty() later decides between
  // serving and printing a code.
  CLI::Option* const recovery =
      app.add_option("--recovery-code", recover,
                     "Only prints a code that lets another device into that account, once and "
                     "within a day. By the player's id; for a name it lists who has it")
          ->type_name("PLAYER");
  bool shutOut = false;
  app.add_flag("--shut-out", shutOut, "And none that is in it now gets in again")->needs(recovery);

  bool quiet = false;
  app.add_flag("--quiet", quiet, "Logs only errors");

  return RunProgram("gateway", app, argc, argv, [&] {
    // Static, since Logger::Init is given its address. Messages from Debug up go to the error
    // stream, which leaves stdout to the lines that others read.
    static ConsoleLogger log(/*toErrorFrom=*/LogLevel::Debug);
    // The model's account of each of its steps is left out.
    log.from = quiet ? LogLevel::Error : LogLevel::Log;
    Logger::Init({&log});
    // There the demo's client looks for the certificate.
    if (options.data.empty()) options.data = DefaultDataFolder() / "gateway";
    if (recovery->empty()) {
      ServeUntilInterrupted(options);
    } else {
      PrintRecoveryCode(options, recover, shutOut);
    }
    return 0;
  });
}
