/*
 * Replays a recorded battle under a chosen config and turns what goes wrong in Validate into a
 * ValidatorException with a status. Validate picks the config, lets RunValidation tick a
 * RecordedBattle to its end, and gathers doubts about the inputs afterwards. ReportResult builds
 * such a request from a battle just played, takes the same RunValidation and compares the two
 * results. Calls share the config cache and the atomic count of running worlds, while each battle
 * is a local of its own call.
 */
#include "sim/battle/validation/battle_validator.h"

#include <fmt/format.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <exception>
#include <utility>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/time/deadline.h"
#include "model/profile/user_profile.h"
#include "records/net/validator.h"
#include "sim/battle/setups/world_session.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/battle/validation/recorded_battle.h"
#include "sim/battle/validation/result_comparison.h"
#include "sim/world/tile_world.h"

namespace vorn {
namespace {

constexpr int32_t kValidationMismatch = 56;

std::string MachineName() {
  // One byte is kept back and the array starts zeroed, because gethostname need not terminate a
  // name that it had to cut.
  std::array<char, 256> name{};
  return ::gethostname(name.data(), name.size() - 1) == 0 ? name.data() : "";
}

// What takes part in the battle and is no record of the config, each once.
std::vector<std::string> ListUnknown(const GameData& data,
                                     const validator::ReqValidateBattle& request) {
  std::vector<std::string> unknown;
  const auto check = [&](const std::string& id, bool isKnown) {
    // An empty id means that nothing was named, such as no combiner, and isn't reported. An
    // unknown id that stands five times in the layout is listed once.
    if (!isKnown && !id.empty() && !Contains(unknown, id)) unknown.push_back(id);
  };
  for (const config::LayoutEntity& entity : request.villageLayout->entities) {
    const std::string& id = entity.entityId;
    check(id, data.GetBuildingById(id) || data.GetTroopById(id));
  }
  const model::BattleReplayTO& replay = *request.battleResult->replay;
  for (const model::BattleTroopTO& troop : replay.troops) {
    check(troop.troopConfigId, data.GetTroopById(troop.troopConfigId));
  }
  check(replay.combinerUsed, data.GetCombinerLevelTemplateById(replay.combinerUsed));
  return unknown;
}

std::vector<std::string> ListDoubts(const GameData& data,
                                    const validator::ReqValidateBattle& request) {
  std::vector<std::string> doubts;
  if (const std::vector<std::string> unknown = ListUnknown(data, request); !unknown.empty()) {
    // The precision cuts the joined list to 200 characters, so that many unknown ids still make a
    // short sentence.
    doubts.push_back(
        fmt::format("The config lacks {:.200}.", fmt::to_string(fmt::join(unknown, ", "))));
  }
  const model::BattleReplayTO& replay = *request.battleResult->replay;
  const int32_t fought = replay.configVersion;  // 0: it doesn't say
  const int32_t own = data.WorldConfig().battleConfigVersion;
  if (fought != 0 && fought != own) {
    doubts.push_back(fmt::format(
        "It was fought by version {} of the battle config, not by {}: it may have ended otherwise.",
        fought, own));
  }
  const auto growsWithCastle = [&](const std::string& id) {
    const config::BattleBoost* boost = data.GetBoostById(id);
    return boost && !boost->boostLevels.empty();
  };
  // A level of 0 counts as not recorded. That matters only if a boost with levels was used, so
  // battles with other boosts or none raise no doubt.
  if (replay.roostLevel == 0 && std::ranges::any_of(replay.boostsUsed, growsWithCastle)) {
    doubts.push_back(
        "It lacks replay.roostLevel, the attacker's castle level, by which his boost is stronger.");
  }
  return doubts;
}

// Counts one for as long as it lives.
class Counted {
 public:
  explicit Counted(std::atomic<int32_t>& count) : count_(count) { ++count_; }
  Counted(const Counted&) = delete;
  Counted& operator=(const Counted&) = delete;
  ~Counted() { --count_; }

 private:
  std::atomic<int32_t>& count_;
};

}  // namespace

// Members are set up in the order of their declaration: options_ comes before configs_ and is
// ready when configs_ reads it. The parameter has been moved from by then.
BattleValidator::BattleValidator(const GameData& defaultData, ValidatorOptions options)
    : defaultData_(defaultData),
      options_(std::move(options)),
      hostname_(MachineName()),
      configs_(options_.limits, options_.configDownload, options_.systemLog) {}

validator::RespValidateBattle BattleValidator::Validate(const validator::ReqValidateBattle& request,
                                                        std::vector<std::string>* doubts) {
  validator::RespValidateBattle response;
  response.hostname = hostname_;
  try {
    const std::shared_ptr<const GameData> data = FindConfig(request);
    response.battleResult = RunValidation(*data, request);
    // Comes after the battle, since ListDoubts dereferences the layout, the result and the replay,
    // and RunValidation has put the request through CheckRequest by then. If the battle throws,
    // the caller's list stays as it was.
    if (doubts) *doubts = ListDoubts(*data, request);
  } catch (const ValidatorException&) {
    throw;
  } catch (const DeadlinePassed& cause) {
    std::throw_with_nested(ValidatorException(ValidatorStatus::OverLimit, cause.what()));
  } catch (const std::length_error& cause) {
    // std::length_error is a std::exception too, so this must stand before the general handler, or
    // a passed limit would be reported as SimulationFailed.
    std::throw_with_nested(ValidatorException(ValidatorStatus::OverLimit, cause.what()));
  } catch (const std::exception& cause) {
    std::throw_with_nested(ValidatorException(ValidatorStatus::SimulationFailed, cause.what()));
  }
  return response;
}

std::shared_ptr<const GameData> BattleValidator::FindConfig(
    const validator::ReqValidateBattle& request) {
  const SystemLog& log = options_.systemLog;
  if (request.config) {
    log("ReqValidateBattle has config - which is version {}", request.config->version);
    return std::make_shared<GameData>(*request.config);
  }
  if (request.configUrl.empty()) {
    log("ReqValidateBattle is defaulting and has version {}", defaultData_.version);
    // Shares no ownership: the pointer has an empty owner, so letting go of it doesn't delete the
    // default config.
    return {std::shared_ptr<void>(), &defaultData_};
  }
  log("ReqValidateBattle has config URL - which is {}", request.configUrl);
  return configs_.GetConfigFromUrl(request.configUrl);
}

model::BattleResultTO BattleValidator::RunValidation(const GameData& data,
                                                     const validator::ReqValidateBattle& request) {
  options_.systemLog("Starting validation");
  RecordedBattle battle(data, request, options_.limits, options_.appVersion, options_.trace);
  // Its destructor takes the count back also when a tick throws at a limit.
  const Counted running(runningWorlds_);
  // With `previous` at -1 the first round writes a line, such as RC:1 PRC:-1 for a battle that
  // runs alone. If a second one joins, RC:2 PRC:1 follows. `continue` skips just the logging, as
  // the loop header still ticks.
  for (int32_t previous = -1; !battle.IsFinished(); battle.Tick()) {
    // Should two runs ever differ, the log tells whether it began when others ran beside them.
    const int32_t count = GetRunningWorldsCount();
    if (count == previous) continue;
    battle.World().WorldSession().RecordInteractionLog(
        fmt::format("RC:{} PRC:{}", count, previous));
    previous = count;
  }
  model::BattleResultTO result = battle.Result();
  options_.systemLog("Ended validation");
  return result;
}

std::optional<bool> BattleValidator::ReportResult(const model::BattleResultTO& battleResult,
                                                  const WorldSetup& setupUsed) {
  validator::ReqValidateBattle request;
  request.battleResult = battleResult;
  int32_t& castleLevel = request.battleResult->replay.Ensure().roostLevel;
  if (castleLevel == 0 && setupUsed.User()) castleLevel = setupUsed.User()->CastleLevel();
  request.villageLayout = setupUsed.layout;
  request.troopLevels = setupUsed.GetTroopLevelsTO();
  request.powerCoreLevels = setupUsed.GetPowerCoreLevelsTO();
  const model::BattleResultTO simulated = RunValidation(setupUsed.Data(), request);

  const bool hasLog = !battleResult.debugInfo.empty();  // else only the rest can be compared
  // Without a log of its own the copy borrows the simulated one, so that debugInfo can't make the
  // results differ. The table below is still made from battleResult as it came.
  if (!hasLog) request.battleResult->debugInfo = simulated.debugInfo;
  const bool agree = ResultsAgree(*request.battleResult, simulated);
  if (!agree) {
    Logger::ErrorCh(LogChannels::BattleValidator, kValidationMismatch,
                    TabulateResults(battleResult, simulated));
  }
  Logger::InfoCh(LogChannels::BattleValidator, kValidationMismatch,
                 "In debugInfo\t" + battleResult.debugInfo);
  Logger::InfoCh(LogChannels::BattleValidator, kValidationMismatch,
                 "Sim debugInfo\t" + simulated.debugInfo);
  // Disagreement gives false with or without a log; agreement gives true only with one.
  if (agree && !hasLog) return std::nullopt;
  return agree;
}

}  // namespace vorn
