#include "gateway/game/battles/battle_records.h"

#include "config/game_data.h"
#include "foundation/logging/logger.h"
#include "gateway/game/operations/operations.h"
#include "gateway/game/served_player.h"
#include "records/net/validator.h"
#include "sim/battle/validation/battle_validator.h"
#include "sim/battle/validation/result_comparison.h"
#include "sim/battle/validation/validation_limits.h"
#include "sim/battle/validation/validator_exception.h"

namespace vorn {
namespace {

using config::BattleType;

constexpr size_t kBattlesKept = 20;

// A battle's log opens with "V" and the version of the client that fought it.
std::string FindClientVersion(const std::string& log) {
  return log.starts_with('V') ? log.substr(1, log.find(' ') - 1) : std::string();
}

bool IsTooLarge(const GameData& data, const validator::ReqValidateBattle& battle) {
  try {
    CheckRequest(battle, data, {});
  } catch (const ValidatorException& why) {
    return why.StatusCode() == ValidatorStatus::OverLimit;
  }
  return false;
}

// Fights it again. Gives how that differs from what is said of it; empty when it doesn't.
std::string FindDisagreement(const GameData& data, const validator::ReqValidateBattle& request) {
  const model::BattleResultTO& reported = *request.battleResult;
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

void KeepBattle(const GameData& data, std::vector<commands::RespReplay>& battles,
                model::BattleResultTO result, const commands::PlayerToAttackTO& attack,
                int32_t attackersCastleLevel) {
  const model::PlayerTO& defender = Operations::BodyOf(attack.player);
  result.type = attack.battleType;
  result.replay.Ensure().roostLevel = attackersCastleLevel;
  validator::ReqValidateBattle battle;
  battle.battleResult = std::move(result);
  battle.villageLayout = defender.villageLayout;
  battle.troopLevels = defender.troopLevels;
  battle.powerCoreLevels = defender.powerCores;
  const std::string& id = battle.battleResult->battleId;
  if (IsTooLarge(data, battle)) {
    Logger::WarnCh(kGameLog, "No battle can be as large as", id);
    return;
  }

  bool isValidated = false;
  // These don't say all that has decided them, such as the effects of a league and former damage.
  if (attack.battleType != BattleType::BTWar && attack.battleType != BattleType::BTAllianceRaid) {
    const std::string disagreement = FindDisagreement(data, battle);
    isValidated = disagreement.empty();
    if (!isValidated) Logger::WarnCh(kGameLog, "Results differ in", id, disagreement);
  }
  battle.battleResult->isValidated = isValidated;
  battle.battleResult->debugInfo.clear();  // longer than all the rest, and it has served
  if (battles.size() >= kBattlesKept) battles.erase(battles.begin());
  battles.push_back({.battleResult = std::move(battle.battleResult),
                     .villageLayout = std::move(battle.villageLayout),
                     .troopLevels = std::move(battle.troopLevels),
                     .powerCoreLevels = std::move(battle.powerCoreLevels),
                     .allianceRaidBattleInfo = attack.allianceRaidBattleInfo,
                     .masked = defender.masked});
  if (auto& raid = battles.back().allianceRaidBattleInfo) {  // a replay begins where the battle did
    raid->buildingHealthTOs = std::move(raid->startBuildingHealthTOs);
  }
}

}  // namespace vorn
