// Fights a recorded battle again and answers with the result that it gets, by which a server tells
// whether a client's is true. Any number of threads may use one validator at once.
#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "records/forward.h"
#include "sim/battle/validation/config_cache.h"
#include "sim/battle/validation/validation_limits.h"
#include "sim/battle/validation/validator_exception.h"

namespace vorn {

class WorldSetup;

struct ValidatorOptions {
  ValidationLimits limits = {};
  HttpLimits configDownload = {};
  std::string appVersion = {};  // as the clients' logs have it in their first line
  SystemLog systemLog = {};
  bool trace = false;  // as in WorldHost
};

class BattleValidator {
 public:
  // `defaultData` serves requests that name no config. It outlives the validator.
  explicit BattleValidator(const GameData& defaultData, ValidatorOptions options = {});

  // Throws ValidatorException, whatever the request holds. The battle goes on without a troop or a
  // building that the config lacks, and by the config's rules, also if it was fought by others:
  // `doubts`, when given, tells of either in a sentence.
  validator::RespValidateBattle Validate(const validator::ReqValidateBattle& request,
                                         std::vector<std::string>* doubts = nullptr);

  // For developers: plays a battle that has just ended once more, and logs a table of both results
  // as an error if they differ. Gives whether they agree; nothing if they seem to, but the battle
  // has kept no log that would prove it.
  std::optional<bool> ReportResult(const model::BattleResultTO& battleResult,
                                   const WorldSetup& setupUsed);

  const ValidationLimits& Limits() const { return options_.limits; }
  const std::string& Hostname() const { return hostname_; }
  int32_t GetRunningWorldsCount() const { return runningWorlds_; }

 private:
  // That of the request, by whichever way it names one.
  std::shared_ptr<const GameData> FindConfig(const validator::ReqValidateBattle& request);
  model::BattleResultTO RunValidation(const GameData& data,
                                      const validator::ReqValidateBattle& request);

  const GameData& defaultData_;
  const ValidatorOptions options_;
  const std::string hostname_;
  ConfigCache configs_;
  std::atomic<int32_t> runningWorlds_ = 0;
};

}  // namespace vorn
