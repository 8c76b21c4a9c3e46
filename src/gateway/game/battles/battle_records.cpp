#include "gateway/game/battles/battle_records.h"

#include "config/game_data.h"
#include "foundation/logging/logger.h"
#include "gateway/game/served_player.h"
#include "records/net/validator.h"
#include "sim/battle/validation/battle_validator.h"
#include "sim/battle/validation/result_comparison.h"
#include "sim/battle/validation/validator_exception.h"

namespace vorn {
namespace {

constexpr size_t kBattlesKept = 20;

// A battle's log opens with "V" and the version of the client that fought it.
std::string FindClientVersion(const std::string& log) {
  return log.starts_with('V') ? log.substr(1, log.find(' ') - 1) : std::string();
}

// Fights it again. Gives how that differs from what is said of it; empty when it doesn't.
std::string FindDisagreement(const GameData& data, const commands::RespReplay& battle) {
  const model::BattleResultTO& reported = *battle.battleResult;
  validator::ReqValidateBattle request;
  request.battleResult = reported;
  request.villageLayout = battle.villageLayout;
  request.troopLevels = battle.troopLevels;
  request.powerCoreLevels = battle.powerCoreLevels;
  try {
    BattleValidator validator(data, {.appVersion = FindClientVersion(reported.debugInfo)});
    const auto simulated = validator.Validate(request);
    if (ResultsAgree(reported, *simulated.battleResult)) return {};
    return TabulateResults(reported, *simulated.battleResult);
  } catch (const ValidatorException& error) {
    return error.what();
  }
}

}  // namespace

commands::RespReplay MakeBattleRecord(const GameData& data, model::BattleResultTO result,
                                      const model::PlayerTO& defender,
                                      int32_t attackersCastleLevel) {
  commands::RespReplay battle{.battleResult = std::move(result),
                              .villageLayout = defender.villageLayout,
                              .troopLevels = defender.troopLevels,
                              .powerCoreLevels = defender.powerCores,
                              .masked = defender.masked};
  battle.battleResult->replay.Ensure().roostLevel = attackersCastleLevel;
  // These don't say all that has decided them, such as the effects of a league and former damage.
  const config::BattleType type = battle.battleResult->type;
  if (type == config::BattleType::BTWar || type == config::BattleType::BTAllianceRaid)
    return battle;
  const std::string disagreement = FindDisagreement(data, battle);
  if (!disagreement.empty()) {
    Logger::WarnCh(kGameLog, "Results differ in", battle.battleResult->battleId, disagreement);
  }
  battle.battleResult->isValidated = disagreement.empty();
  battle.battleResult->debugInfo.clear();  // longer than all the rest, and it has served
  return battle;
}

void KeepBattle(std::vector<commands::RespReplay>& battles, commands::RespReplay battle) {
  if (battles.size() >= kBattlesKept) battles.erase(battles.begin());
  battles.push_back(std::move(battle));
}

}  // namespace vorn
