/*
 * Fills the requests for scouting, attacking and saving a raid battle, and turns the replies into
 * a world to enter or news to pass on. Scouting and attacking take two steps: Execute sends, and
 * MakeWorldSetup reads the result, giving null at the first thing that is absent or forbids going
 * there. Saving begins with the finished world, settles the battle while the request is built, and
 * leaves the answer to a handler that either raises a refusal in online.raids or posts the damage
 * to chat.
 */
#include "net/commands/raids/raid_battle_commands.h"

#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "foundation/math/rounding.h"
#include "model/context/analytics.h"
#include "net/client/refusal.h"
#include "net/commands/battle/attack_player_command.h"
#include "net/commands/battle/payment_commands.h"
#include "net/commands/battle/save_battle_command.h"
#include "net/commands/chat/chat_commands.h"
#include "net/online_state.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/setups/attacks/raid_world_setup.h"
#include "sim/battle/setups/results/attack_settlement.h"
#include "sim/battle/setups/results/building_health.h"
#include "sim/battle/setups/visits/visit_world_setup.h"
#include "sim/battle/validation/validation_limits.h"
#include "sim/world/tile_world.h"

namespace vorn {
namespace {

using commands::LockAttemptStatus;

// The base has so much health left.
AnalyticsParameters DescribeRaid(const RaidWorldSetup& setup, float health) {
  // Damage is the complement of the health left: a share of 0.75 is reported as 0.25. At the start
  // of a battle this is the damage done before it.
  return {{"transaction_id", setup.battleId},
          {"pv_battlezone", std::string(setup.ZoneName())},
          {"pv_contest_type", std::string(Name(setup.battleType))},
          {"raid_total_percent_damage", AnalyticsFloat(1 - GetShareOfBaseHealth(setup, health))},
          {"raid_base_max_health", AnalyticsFloat(GetTotalBaseHealth(setup))}};
}

// OK: it names no reason.
LockAttemptStatus WhyNotSaved(const VornServiceResp& resp) {
  return resp.saveRaid ? resp.saveRaid->lockAttemptStatus : LockAttemptStatus::OK;
}

void TrackRaidComplete(ModelContext& context, const TileWorld& world, const RaidWorldSetup& setup) {
  const float left = GetPostBattleHealth(world);
  AnalyticsParameters parameters = DescribeRaid(setup, left);
  parameters["pv_battle_duration"] =
      std::to_string(TruncateToInt(world.BattleDirector()->TimeSinceStart()));
  // Health lost in this battle, as a share of the whole base. If the base has 1000, the battle
  // began at 600 and 250 is left, the player did 0.35, while the total above is 0.75.
  parameters["raid_player_percent_damage"] =
      AnalyticsFloat(GetShareOfBaseHealth(setup, setup.GetPreBattleHealth() - left));
  TrackEvent(context, "raid.complete", std::move(parameters));
}

}  // namespace

// ---- Scouting ----

VornServiceResult ScoutAllianceRaidBaseCommand::Execute() {
  return online_.Execute(ReqRepType::ScoutRaidBase, [&](VornServiceReq& req) {
    req.scoutRaidBase.Ensure() = {.eventId = eventId_, .baseId = baseId_};
  });
}

std::unique_ptr<WorldSetup> ScoutAllianceRaidBaseCommand::MakeWorldSetup(
    const VornServiceResult& result) {
  if (result.Offline() && online_.Mocked()) {
    return VisitWorldSetup::CreateForOwnBase(online_.Host(), online_.User());
  }
  const VornServiceResp* reply = result.Response();
  // The command keeps ids, so the base is looked up in the live events as they stand now, after
  // the answer.
  const auto* event = Find(online_.Context().Live().pointsEvents,
                           [this](const auto& each) { return each.id == eventId_; });
  if (!reply || !reply->scoutRaidBase || !event) return nullptr;
  const auto* base =
      Find(event->allianceRaidBases, [this](const auto& each) { return each.id == baseId_; });
  if (!base) return nullptr;
  return VisitRaidWorldSetup::Create(online_.Host(), online_.User(),
                                     {.eventId = eventId_,
                                      .base = *base,
                                      .buildingHealth = reply->scoutRaidBase->buildingHealth,
                                      .lockExpiry = online_.Context().Now()});
}

// ---- Attacking ----

VornServiceResult AttackRaidBaseCommand::Execute() {
  return online_.Execute(ReqRepType::AttackRaidBase, [&](VornServiceReq& req) {
    req.attackRaidBase.Ensure() = {.eventId = eventId_,
                                   .baseId = base_.id,
                                   .battleSetup = CreateAttackSetupTO(online_.User()),
                                   .clientAttackTime = online_.NowMs()};
  });
}

std::unique_ptr<RaidWorldSetup> AttackRaidBaseCommand::MakeWorldSetup(
    const VornServiceResult& result) {
  const VornServiceResp* reply = result.Response();
  const commands::RespAttackRaidBase* attack = reply ? reply->attackRaidBase.get() : nullptr;
  if (!attack) return nullptr;
  // Kept before the checks, so that Refusal() can explain a null from the next line.
  refusal_ = attack->lockAttemptStatus;
  if (WasRefused(*reply) || !attack->playerToAttack || !CanBePlayed(*attack->playerToAttack)) {
    return nullptr;
  }
  Logger::LogCh(LogChannels::Comms, "AttackRaidBossCommand -", Name(reply->status));
  auto setup =
      RaidWorldSetup::Create(online_.Host(), *attack->playerToAttack,
                             {.eventId = eventId_,
                              .base = base_,
                              .buildingHealth = attack->buildingHealth,
                              .lockExpiry = UnixMsToDateTime(attack->lockExpirationTimeMs)});
  // Tested on the finished setup, which joins the base with the health the server reported. The
  // status from the reply is then replaced.
  if (IsDestroyed(*setup)) {  // another member was quicker
    refusal_ = LockAttemptStatus::DESTROYED;
    return nullptr;
  }
  // Below the last null return. A second call would enqueue the payment again.
  PayForBattleCommand::EnqueueForAllianceRaid(online_, setup->battleId, base_.cost.get());
  TrackEvent(online_.Context(), "raid.start", DescribeRaid(*setup, setup->GetPreBattleHealth()));
  return setup;
}

// ---- Saving ----

void SaveRaidCommand::CreateAndEnqueue(OnlineState& online, TileWorld& world) {
  // Throws std::bad_cast if the world isn't a raid.
  const auto& setup = dynamic_cast<const RaidWorldSetup&>(world.Setup());
  const auto build = [&](VornServiceReq& req) {
    // Braced initialisers run in the order written, so SettleAttack comes before the health of
    // buildings and troops is read from the world.
    req.saveRaid.Ensure() = {.eventId = setup.eventId,
                             .baseId = setup.liveOpsRaidData ? setup.liveOpsRaidData->id : "",
                             .battleResult = SettleAttack(world, online.User()).result,
                             .buildingHealth = PopulateBuildingHealthFromWorld(world),
                             .outpostTroopHealth = PopulateOutpostPopsFromWorld(world)};
    TrackRaidComplete(online.Context(), world, setup);
  };
  // The captures are evaluated here, before Enqueue is given build: saving is begun and the damage
  // measured before the battle is settled. Zone name, battle id and damage are copies, so the
  // handler needn't ask the world for them when the answer comes.
  const auto onResponse = [&online, markSaved = BeginSaving(world),
                           base = setup.ZoneNameTranslation(), battleId = setup.battleId,
                           damage = GetDestructionPercentage(world)](const VornServiceResp& resp) {
    markSaved(resp);
    if (WasRefused(resp)) {
      // Set before the event is raised, so that a listener can read which battle it concerns.
      online.raids.refusedBattleId = battleId;
      return online.raids.saveRefused.Raise(WhyNotSaved(resp));
    }
    SendChatCommand::SendAllianceRaidDamageToChat(online, base, damage);
  };
  online.Enqueue(ReqRepType::SaveRaid, build, {.onResponse = onResponse});
  online.FlushASAP();
}

}  // namespace vorn
