/*
 * Asks for a stored battle by its id and turns the reply into a world setup that can be watched,
 * or into the reason why not. Execute only makes the request; its result goes to MakeWorldSetup,
 * which checks the reply before it builds anything. The building relies on those checks, as it
 * reads the layout and the result without testing them again.
 */
#include "net/commands/battle/replay_attack_command.h"

#include <optional>
#include <utility>

#include "config/game_data.h"
#include "foundation/logging/logger.h"
#include "net/online_state.h"
#include "records/net/validator.h"
#include "sim/battle/validation/validation_limits.h"
#include "sim/battle/validation/validator_exception.h"
#include "sim/world/engine_version.h"

namespace vorn {
namespace {

bool VersionsAgree(int32_t recorded, int32_t own) {
  if (recorded != own) Logger::Info("Replay: config version mismatch", recorded, "vs", own);
  return recorded == own;
}

// The first reason found is the one given: a replay recorded under config version 7 on a device
// with 8 is a RulesMismatch, whatever its engine version. The contents are checked last, since
// CheckRequest judges them by this device's data, which must be of the version the battle was
// fought under.
std::optional<ReplayFailure> CheckReplay(const commands::RespReplay* stored, const GameData& data) {
  if (!stored || !stored->villageLayout || !stored->battleResult || !stored->battleResult->replay) {
    return ReplayFailure::General;
  }
  const model::BattleReplayTO& replay = *stored->battleResult->replay;
  if (!VersionsAgree(replay.configVersion, data.WorldConfig().battleConfigVersion)) {
    return ReplayFailure::RulesMismatch;
  }
  if (!VersionsAgree(replay.engineVersion, Constants::BATTLE_ENGINE_VERSION)) {
    return ReplayFailure::EngineMismatch;
  }
  // It comes from another player's device, which may have sent more than any battle holds.
  try {
    validator::ReqValidateBattle battle;
    battle.battleResult = stored->battleResult;
    battle.villageLayout = stored->villageLayout;
    battle.troopLevels = stored->troopLevels;
    battle.powerCoreLevels = stored->powerCoreLevels;
    CheckRequest(battle, data, {});
  } catch (const ValidatorException& why) {
    Logger::Warn("A stored battle can't be played:", why);
    return ReplayFailure::General;
  }
  return {};
}

// Troop and power core levels are optional and fall back to empty ones; the raid's base and
// building health are set only when the reply has them.
std::unique_ptr<ReplayWorldSetup> MakeReplaySetup(WorldHost& host,
                                                  const commands::RespReplay& stored) {
  auto setup = std::make_unique<ReplayWorldSetup>(
      host, *stored.villageLayout, *stored.battleResult,
      stored.troopLevels ? *stored.troopLevels : model::TroopLevelsTO(),
      stored.powerCoreLevels ? *stored.powerCoreLevels : model::PowerCoreLevelsTO());
  setup->masked = stored.masked;
  if (const auto& raid = stored.allianceRaidBattleInfo) {
    setup->raidBaseId = raid->allianceRaidBaseId;
    setup->buildingHealth = raid->buildingHealthTOs;
  }
  return setup;
}

}  // namespace

ReplayAttackCommand ReplayAttackCommand::ForUserBeingAttacked(
    const model::BattleResultTO& lastDefence, std::function<void()> onFinishedReplay) {
  // The user is the defender here, so the replay is asked for under the attacker's clide.
  // recordScreen isn't named and stays false.
  return {.replayId = {lastDefence.attackerClide, lastDefence.battleId, lastDefence.type},
          .onFinishedReplay = std::move(onFinishedReplay),
          .allowSharing = true,
          .isUserBeingAttackedReplay = true};
}

VornServiceResult ReplayAttackCommand::Execute(OnlineState& online) const {
  return online.Execute(ReqRepType::Replay, [&](VornServiceReq& req) {
    req.replay.Ensure() = {.replayId = replayId.replayId,
                           .attackClide = replayId.attackClide,
                           .battleType = replayId.battleType};
  });
}

std::variant<std::unique_ptr<ReplayWorldSetup>, ReplayFailure> ReplayAttackCommand::MakeWorldSetup(
    OnlineState& online, const VornServiceResult& result) const {
  // Tested first, since a missing response alone would count as General.
  if (result.Offline()) return ReplayFailure::Offline;
  const commands::RespReplay* stored =
      result.Response() ? result.Response()->replay.get() : nullptr;
  if (const auto failure = CheckReplay(stored, online.Data())) return *failure;

  auto setup = MakeReplaySetup(online.Host(), *stored);
  setup->replayId = replayId;
  setup->endedReplayOverride = setup->cancelledReplayOverride = onFinishedReplay;
  setup->isUserAttackedReplay = isUserBeingAttackedReplay;
  setup->canShare = allowSharing;
  setup->recordScreen = recordScreen;
  return setup;
}

}  // namespace vorn
