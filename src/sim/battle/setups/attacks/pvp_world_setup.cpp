/*
 * Turns the server's description of an opponent into an attack on that player's base and works out
 * what the battle is worth. Create seats the opponent; after that either PrepRewards puts the
 * battle on the ladder or SetUpForWar strips its rewards. Both write to the same rewards, so their
 * order matters. Event points are settled separately, when they are asked for.
 */
#include "sim/battle/setups/attacks/pvp_world_setup.h"

#include <utility>

#include "foundation/text/lang.h"
#include "model/context/model_context.h"
#include "model/events/points_event_config.h"
#include "model/profile/player_stats.h"
#include "model/profile/user_profile.h"
#include "model/rewards/user_records.h"
#include "sim/battle/setups/attacks/attack_sessions.h"
#include "sim/host/battle_host.h"
#include "sim/host/world_host.h"
#include "sim/world/tile_world.h"

namespace vorn {

PVPWorldSetup::PVPWorldSetup(WorldHost& host, config::VillageLayout ofLayout,
                             std::vector<WorldPlayerInfo> ofPlayers)
    : AuditedWorldSetup(host, std::move(ofLayout), std::move(ofPlayers)) {}

std::unique_ptr<PVPWorldSetup> PVPWorldSetup::Create(WorldHost& host,
                                                     const commands::PlayerToAttackTO& battle) {
  auto setup = std::make_unique<PVPWorldSetup>(host);
  PlayerProfile& defender = setup->TakeOpponent(battle);
  Logger::LogCh(LogChannels::Comms,
                "PVPWorldSetup.Create - Entities.Count =", setup->layout.entities.size());
  if (defender.Name().empty()) {
    defender.SetName(host.Battle().MakePlayerName());
    // The seat has a name of its own, so the made-up name is written to the profile and to the
    // seat.
    setup->players[DEFENDER_IDX].name = defender.Name();
  }
  return setup;
}

WorldSession& PVPWorldSetup::MakeSession(TileWorld& world) const {
  return world.New<PVPBattleWorldSession>(*this);
}

int32_t PVPWorldSetup::GetEventPointsOnWin(const TileWorld&) const {
  if (!playerToAttack || battleType != config::BattleType::BTPointEvent) return 0;
  // A battle may be resumed when its event is over and the next one runs.
  const ModelContext& context = Host().Context();
  const int64_t start = playerToAttack->battleStartTimestamp;
  const auto* event = context.PointsEvents().GetRunningPointsEventAt(context.Now());
  // The points count only if the running event began no later than the battle. With a battle start
  // of 500, an event begun at 400 pays and one begun at 600 gives 0. A start of 0 or no running
  // event leaves the points standing.
  const bool isOfThatEvent =
      start == 0 || !event || std::cmp_less_equal(event->eventStartTime, start);
  return isOfThatEvent ? playerToAttack->eventPointsOnWin : 0;
}

void PVPWorldSetup::IdentifyBattle(model::BattleResultTO& result) const {
  AuditedWorldSetup::IdentifyBattle(result);
  result.contestNodeId = contestNodeId;
}

std::string PVPWorldSetup::GetLoadingString() const {
  return Lang::Tran("loading-world-pvp", "Arriving at enemy base");
}

void PVPWorldSetup::SetUpForWar(std::string nodeId) {
  isWar = true;
  contestNodeId = std::move(nodeId);
  // Clears only what is there now: rewards populated after this call would count again.
  rewards.winningRewards.clear();
  rewards.winningResources.SetFrom({});
  rewards.losingResources.SetFrom({});
}

void PVPWorldSetup::PrepRewards(const config::BattleZoneTemplate* zone) {
  advancePvpBattleStage = true;
  PopulatePvPBattleRewards(zone);
}

void PVPWorldSetup::PopulatePvPBattleRewards(const config::BattleZoneTemplate* zone) {
  battleZone = zone;
  const UserProfile* attacker = AttackingUser();
  if (!attacker) return;
  battleStreak = attacker->Records().battleStreak;
  bestBattleStreak = static_cast<int32_t>(attacker->Stats().GetStat("battle-best-streak"));
  // The call takes no zone, so battleZone is assigned before it. The server's win and loss
  // resources then come on top of the zone's.
  PopulateRewardsForBattleZone();
  if (playerToAttack) {
    rewards.winningResources.Add(playerToAttack->winResources);
    rewards.losingResources.Add(playerToAttack->lossResources);
  }
}

}  // namespace vorn
