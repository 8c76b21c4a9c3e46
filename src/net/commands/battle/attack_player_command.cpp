/*
 * Takes an attack on another player from the search for an opponent to a world that is ready for
 * battle. Execute sends the search with the user's squad; MakeWorldSetup later reads the reply,
 * builds the setup and has the subclass prepare it, which is also where the payment is queued. The
 * subclass supplies the parts that differ by kind: cost, zone, where the opponent sits in the
 * reply, and the sort of payment.
 */
#include "net/commands/battle/attack_player_command.h"

#include "config/entities/same_record.h"
#include "config/game_data.h"
#include "foundation/logging/logger.h"
#include "foundation/math/rounding.h"
#include "model/army/combiners/player_combiners.h"
#include "model/army/squads/player_squads.h"
#include "model/battle/battle_payments.h"
#include "model/progress/battle_zone_utils.h"
#include "model/rewards/user_records.h"
#include "net/client/refusal.h"
#include "net/commands/battle/battle_analytics.h"
#include "net/commands/battle/offline_attack.h"
#include "net/commands/battle/payment_commands.h"
#include "net/online_state.h"
#include "sim/battle/setups/attacks/pvp_world_setup.h"
#include "sim/battle/setups/setup_queries.h"
#include "sim/battle/validation/validation_limits.h"

namespace vorn {

bool SearchGuard::MayStart(float nowSeconds) {
  constexpr float kLeastSecondsApart = 2;
  // A search at 10.0 s blocks one at 11.5 s but not one at 12.0 s. Refused attempts don't move the
  // stored time, so repeated taps can't prolong the wait. While it is 0 the first search passes at
  // once.
  if (lastSearchTime_ > 0 && nowSeconds - lastSearchTime_ < kLeastSecondsApart) {
    Logger::WarnCh(LogChannels::UI, "Ignored the start of an opponent search: it came too soon");
    return false;
  }
  lastSearchTime_ = nowSeconds;
  return true;
}

model::BattleSetupTO CreateAttackSetupTO(UserProfile& user) {
  model::BattleSetupTO setup = user.Squads().CreateBattleSetupTO();
  const TroopShuttle* squad = user.Squads().GetActiveShuttle();
  const config::CombinerLevelTemplate* combiner = user.Combiners().ActiveCombinerLevelTemplate();
  // The combiner goes along when its faction is that of the active squad; otherwise the setup
  // names none.
  if (combiner &&
      SameRecord(GetCombinerFaction(combiner), squad ? squad->FactionConfig() : nullptr)) {
    setup.selectedCombinerLevelTemplateId = combiner->id;
  }
  return setup;
}

// ---- Every kind ----

std::unique_ptr<PVPWorldSetup> AttackPlayerCommand::MakeWorldSetup(
    const VornServiceResult& result) {
  // Mocked play without a connection gets a battle made locally. It is prepared and paid for like
  // a real one, but no start is tracked.
  if (result.Offline() && online_.Mocked()) {
    auto setup = MakeOfflineBattle(online_);
    PrepareWorldSetup(*setup);
    return setup;
  }
  const VornServiceResp* reply = result.Response();
  const commands::PlayerToAttackTO* battle = reply ? GetPlayerToAttack(*reply) : nullptr;
  // Testing battle first also guards the reply: without a reply battle is null, and the
  // dereference is not reached.
  if (!battle || WasRefused(*reply) || !CanBePlayed(*battle)) return nullptr;
  Logger::LogCh(LogChannels::Comms, "AttackPlayerCommand -", Name(reply->status));
  auto setup = PVPWorldSetup::Create(online_.Host(), *battle);
  // Queues the payment, so calling MakeWorldSetup twice for one result would pay twice.
  PrepareWorldSetup(*setup);
  TrackPvPStart(*setup, GetBattleZoneId());
  return setup;
}

// ---- By matchmaking ----

FindPlayerToAttackPvPCommand::FindPlayerToAttackPvPCommand(
    OnlineState& online, const config::BattleZoneTemplate* battleZone)
    : AttackPlayerCommand(online), battleZone_(battleZone), type_(config::BattleType::BTPvP) {}

// Keeps a plain pointer into the event zone, whose battle zone must therefore outlive this
// command.
FindPlayerToAttackPvPCommand::FindPlayerToAttackPvPCommand(
    OnlineState& online, const config::EventBattleZoneTemplate& eventZone)
    : AttackPlayerCommand(online),
      battleZone_(eventZone.battleZoneConfig.get()),
      type_(config::BattleType::BTPointEvent) {}

// Without a zone it is what any battle costs.
const config::Resource* FindPlayerToAttackPvPCommand::Cost() const {
  // With battle stones switched off a battle costs nothing, whatever the zone says.
  if (!AreBattleStonesOn(online_.Data())) return nullptr;
  return battleZone_ ? battleZone_->battleCost.get()
                     : online_.Data().WorldConfig().battleCost.get();
}

int32_t FindPlayerToAttackPvPCommand::RecommendedPower() const {
  return battleZone_ ? RoundToEvenInt(BattleZoneUtils::GetPower(battleZone_, online_.User())) : 0;
}

std::string FindPlayerToAttackPvPCommand::GetBattleZoneId() const {
  return battleZone_ ? battleZone_->id : "NA";
}

VornServiceResult FindPlayerToAttackPvPCommand::Execute() {
  return online_.Execute(ReqRepType::FindPlayerToAttack, [&](VornServiceReq& req) {
    auto& search = req.findPlayerToAttack.Ensure();
    search.battleStage = online_.User().Records().battleStreak;
    search.battleType = type_;
    search.clientFindTime = online_.NowMs();
    // Left unset without a zone; the "NA" of GetBattleZoneId isn't sent here.
    if (battleZone_) search.battleZoneId = battleZone_->id;
    search.battleSetup = CreateAttackSetupTO(online_.User());
  });
}

const commands::PlayerToAttackTO* FindPlayerToAttackPvPCommand::GetPlayerToAttack(
    const VornServiceResp& reply) {
  return reply.findPlayerToAttack ? reply.findPlayerToAttack->playerToAttack.get() : nullptr;
}

void FindPlayerToAttackPvPCommand::PrepareWorldSetup(PVPWorldSetup& setup) {
  setup.PrepRewards(battleZone_);
  const config::Resource* cost = Cost();
  // The constructor fixed the type. The payment is queued even when the cost is null.
  if (type_ == config::BattleType::BTPointEvent) {
    PayForBattleCommand::EnqueueForPointEvent(online_, setup.battleId, cost);
  } else {
    PayForBattleCommand::EnqueueForPvP(online_, setup.battleId, cost);
  }
}

}  // namespace vorn
