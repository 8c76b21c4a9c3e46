/*
 * Ends a battle that its player left open, once his war or siege no longer lets him go on with it.
 * If he had landed troops, the battle's world is restored, run to its end, settled as a siege or a
 * war attack, and kept in his log. If not, a paid siege token may be given back. During the fight
 * the player's clock is set to the battle's own time, and FinishUnattended puts it back
 * afterwards.
 */
#include "gateway/game/battles/unattended_battle.h"

#include <fmt/format.h>

#include <memory>
#include <optional>
#include <utility>

#include "foundation/math/rounding.h"
#include "foundation/time/world_time.h"
#include "gateway/game/battles/battle_records.h"
#include "gateway/game/contests/contest_stages.h"
#include "gateway/game/contests/leagues.h"
#include "gateway/game/contests/raids.h"
#include "gateway/game/served_player.h"
#include "gateway/game/society/bots.h"
#include "gateway/game/society/news.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/restored_battle.h"
#include "sim/battle/setups/attacks/raid_world_setup.h"
#include "sim/battle/setups/results/attack_settlement.h"
#include "sim/battle/setups/results/building_health.h"
#include "sim/world/tile_world.h"

namespace vorn {
namespace {

using commands::PlayerToAttackTO;

std::unique_ptr<TileWorld> Restore(ServedPlayer& player, const PlayerToAttackTO& attack) {
  if (attack.battleType == config::BattleType::BTAllianceRaid) {
    return RestorePreviousRaid(player.Host(), attack);
  }
  return RestorePreviousWarNodeAttack(player.Host(), attack, attack.player->profile->clide);
}

// The player's clock goes along, for a siege's battle ends with the lock.
bool FightOn(ServedPlayer& player, TileWorld& world) {
  constexpr uint32_t kLongEnough = 6000;  // [ticks]
  constexpr int64_t kTickMs = 100;
  const int64_t start = player.nowMs;
  // The world's ticks go on from where he was, who may have waited long before he landed.
  const uint32_t end = world.TickNumber() + kLongEnough;
  while (world.BattleDirector()->Stage() != BattleDirectorStage::Finished) {
    // 6000 ticks of 100 ms are ten minutes on the clock. A battle still open after that gives
    // false, and Finish then neither settles nor keeps it.
    if (world.TickNumber() > end) return false;
    // Counted from the battle's first tick, not from the restored one: at tick 300 the clock
    // stands 30 seconds after the start.
    player.nowMs = start + world.TickNumber() * kTickMs;
    world.Tick(Constants::WORLD_DELTA_TIME);
  }
  return true;
}

// Nothing if the gateway's own data has no words for it.
template <class... Values>
void Say(ServedPlayer& player, const veskel::Box<gateway::Saying>& saying,
         const Values&... values) {
  if (!saying) return;
  TellInWords(player, fmt::format(fmt::runtime(TextFor(player, *saying)), values...));
}

void SettleRaid(ServedPlayer& player, TileWorld& world, const model::BattleResultTO& result) {
  // The cast of a reference throws when the setup is of another kind; FinishUnattended catches
  // that.
  const auto& raid = dynamic_cast<const RaidWorldSetup&>(world.Setup());
  const std::optional<RaidGain> gain =
      DamageRaidBaseUnattended(player, {.eventId = raid.eventId,
                                        .baseId = raid.liveOpsRaidData->id,
                                        .battleResult = result,
                                        .buildingHealth = PopulateBuildingHealthFromWorld(world),
                                        .outpostTroopHealth = PopulateOutpostPopsFromWorld(world)});
  // Without a gain he hears only that the battle came too late; Finish keeps its record all the
  // same.
  if (!gain) return TellOfLateBattle(player);
  Say(player, player.Service().Own().unattendedRaid,
      fmt::arg("damage", RoundToInt(gain->share * 100)), fmt::arg("points", gain->points));
}

void SettleWar(ServedPlayer& player, const model::BattleResultTO& result) {
  if (!FinishWarAttack(player, result.battleId, result.attackerWon)) {
    return TellOfLateBattle(player);
  }
  const gateway::GatewayData& own = player.Service().Own();
  Say(player, result.attackerWon ? own.unattendedWarWon : own.unattendedWarLost);
}

void Finish(ServedPlayer& player, const PlayerToAttackTO& attack) {
  const std::unique_ptr<TileWorld> world = Restore(player, attack);
  if (!world || !FightOn(player, *world)) return;
  const model::BattleResultTO result = SettleAttack(*world, player.User()).result;
  if (attack.battleType == config::BattleType::BTAllianceRaid) {
    SettleRaid(player, *world, result);
  } else {
    SettleWar(player, result);
  }
  KeepBattle(player.Data(), player.account.battles, result, attack, player.User().CastleLevel());
}

// Nobody had landed. In a war that was an attempt, like any other.
void GiveUp(ServedPlayer& player, const PlayerToAttackTO& attack) {
  const auto& raid = attack.allianceRaidBattleInfo;
  // The order matters: a token is asked back only for a siege that was paid for, and he is told
  // only if one was returned.
  if (raid && attack.paid &&
      ReturnRaidToken(player, raid->pointsEventId, raid->allianceRaidBaseId)) {
    Say(player, player.Service().Own().returnedToken);
  }
}

bool IsTooLateToGoOn(ServedPlayer& player, const PlayerToAttackTO& attack) {
  if (attack.battleType == config::BattleType::BTWar) {
    // Judged by when the attack began, not by the present time.
    return !IsWarFought(player, attack.villageSnapshotTimestamp);
  }
  // Any other kind of battle is never too late here and stays active.
  return attack.battleType == config::BattleType::BTAllianceRaid && player.nowMs >= attack.expiry;
}

}  // namespace

void FinishUnattended(ServedPlayer& player) {
  if (!player.account.activeAttack || !IsTooLateToGoOn(player, *player.account.activeAttack)) {
    return;
  }
  // Taken from the account before anything can fail, so that the battle is dealt with once,
  // whatever comes of it.
  const auto attack = std::exchange(player.account.activeAttack, nullptr);
  // This comes before the clock is turned back, so GiveUp works with the present time.
  if (!attack->progress || attack->progress->inputs.empty()) return GiveUp(player, *attack);
  // FightOn moves the clock on from here, so that whatever settles the battle sees the time of its
  // end.
  const int64_t now = std::exchange(player.nowMs, attack->villageSnapshotTimestamp);
  try {
    Finish(player, *attack);
  } catch (const std::exception& error) {  // nothing that should keep him from coming back
    Logger::WarnCh(kGameLog, "No end of the battle of", player.Clide(), error);
  }
  // Reached after a failure too, since that was caught above; without it the player would stay in
  // the past.
  player.nowMs = now;
}

}  // namespace vorn
