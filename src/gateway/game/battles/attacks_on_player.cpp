/*
 * Plays out the attacks that a player's base meets while the player is away. AttackWhileAway finds
 * the moments at which the base stands open; for each, ChooseRaider picks an opponent and Attack
 * simulates the battle in a TileWorld. Attack derives the loot and the raiding squad from the
 * player's own holdings and troops, then sets a shield and hands the result to KeepBattle. That
 * shield decides when the next attack may come, so the attacks have to run one after another, in
 * order of time.
 */
#include "gateway/game/battles/attacks_on_player.h"

#include <algorithm>
#include <chrono>
#include <memory>

#include "config/entities/factions.h"
#include "config/game_data.h"
#include "config/operations/resources.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "gateway/game/battles/battle_records.h"
#include "gateway/game/battles/matchmaking.h"
#include "gateway/game/battles/squad_tactics.h"
#include "gateway/game/served_player.h"
#include "gateway/game/society/alliances.h"
#include "model/army/squads/player_squads.h"
#include "model/army/troops/player_troops.h"
#include "model/context/model_context.h"
#include "model/profile/player_faction.h"
#include "model/requirements/requirements.h"
#include "records/record.h"
#include "sim/battle/setups/attacks/pvp_world_setup.h"
#include "sim/battle/validation/validation_limits.h"
#include "sim/world/tile_world.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;

constexpr TimeSpan kLeftAlone = 5h;
constexpr TimeSpan kShieldAfterVictory = 8h;  // the defender's
constexpr TimeSpan kShieldAfterDefeat = 16h;
constexpr int kMostAttacks = 2;     // however long he was away
constexpr int32_t kLootShare = 10;  // one in so many; what is in mines is safe

// Once he has learnt the game, and as long as he has troops to measure an attack by.
bool MayBeAttacked(ServedPlayer& player) {
  UserProfile& user = player.User();
  const auto* requirement = user.Context().Data().WorldConfig().attackedReplayRequirement();
  return Requirements::Eval(requirement, {user}) &&
         !user.Troops().GetStrongestSquad().troops.empty() && CanBePlayed(player.Store());
}

// One of the other side, of his level at the most, and no mate of his. Null without any.
const model::PlayerTO* ChooseRaider(ServedPlayer& player) {
  const model::ProfileTO& self = *player.Store().profile;
  std::vector<const model::PlayerTO*> raiders;
  for (const gateway::Opponent& opponent : player.Service().Own().opponents) {
    const model::ProfileTO& profile = *opponent.player->profile;
    if (profile.faction == self.faction ||
        AreInOneAlliance(player.society, player.Clide(), profile.clide)) {
      continue;
    }
    // The first eligible opponent goes in whatever its level, so the list is empty only when
    // nobody is eligible. Those after it must not be above the player's level.
    if (raiders.empty() || profile.level <= self.level) raiders.push_back(opponent.player.get());
  }
  const auto* chosen = player.MakeRandom().PickOne(raiders);
  return chosen ? *chosen : nullptr;
}

// The equals of every other troop of the player's best squad: a fair match for a base with as much
// care in it.
model::BattleSetupTO MakeSquad(ServedPlayer& raider, UserProfile& player) {
  const GameData& data = raider.Data();
  const TroopList troops = player.Troops().GetStrongestSquad().troops;
  TroopShuttle squad(raider.User().Squads().ActiveShuttleTemplate());
  // Takes every second troop: a squad of five gives those at 0, 2 and 4.
  for (size_t i = 0; i < troops.size(); i += 2) {
    const auto* equal =
        GetEquivalentTroopForFaction(data, troops[i], raider.User().Faction().Faction());
    // A troop without an equivalent in the raider's faction goes in as it is.
    squad.AddTroop(equal ? *equal : *troops[i], /*owner=*/nullptr);
  }
  return {.troops = squad.BattleTroopTOs()};
}

model::RaidableTO MakeLoot(const GameData& data, const model::PlayerTO& player) {
  StoredResources loot;
  for (const config::Resource& held : player.profile->resources) {
    const auto* kind = GetResourceTemplateByType(data, held.type);
    // Kinds that are unknown or not raidable stay out. A holding of 1250 puts 125 at stake.
    if (kind && kind->raidable) loot.Set(held.type, held.amount / kLootShare);
  }
  return SpreadLoot(data, *player.villageLayout, loot, /*includeMines=*/false);
}

model::BattleResultTO Fight(ServedPlayer& raider, const commands::PlayerToAttackTO& attack) {
  constexpr int kLongEnough = 3000;  // [ticks]
  TileWorld world(PVPWorldSetup::Create(raider.Host(), attack));
  DeploySquad(world, raider.MakeRandom().GetFloat());
  // The exception leaves Attack before a shield is set or a battle kept, and AttackWhileAway turns
  // it into a warning.
  if (!TickBattle(world, kLongEnough)) throw std::runtime_error("The battle has no end");
  return world.Setup().PopulateToBattleResult(world);
}

void Attack(ServedPlayer& player, const model::PlayerTO& opponent, int64_t time) {
  commands::PlayerToAttackTO attack{.battleId = player.MakeId("defence"),
                                    .player = player.Store(),
                                    .villageSnapshotTimestamp = time,
                                    .battleType = config::BattleType::BTPvP};
  // Needs attack.player to be filled in, since the resources and the village layout are read from
  // it.
  attack.raidable = MakeLoot(player.Data(), *attack.player);
  const config::PVPBattleConfig* stakes = FindStakes(player);

  // The raider is served through an account made for this battle alone, with its time set to the
  // moment of the attack.
  gateway::Account account{.player = opponent, .serial = player.account.serial};
  ServedPlayer raider(player.Service(), account, player.society);
  raider.nowMs = time;
  attack.initialBattleSetup = MakeSquad(raider, player.User());
  model::BattleResultTO result = Fight(raider, attack);
  result.attackerFaction = opponent.profile->faction;
  result.attackerFlag = opponent.profile->flag;
  result.defenderFaction = attack.player->profile->faction;
  result.snapshotTimestamp = time;
  if (stakes) {
    // A defeat takes no more honour than the player holds: with 30 at stake and 12 held, the
    // change is -12.
    const int32_t held = player.User().resources.Get(config::ResourceType::Honour);
    result.defenderHonourChange =
        result.attackerWon ? -std::min(stakes->defenseLossHonor, held) : stakes->defenseWinHonor;
  }
  // Counted from the moment of the attack, not from the present. AttackWhileAway reads it back to
  // find the next moment.
  player.account.shieldExpiry =
      time + (result.attackerWon ? kShieldAfterDefeat : kShieldAfterVictory).count();
  KeepBattle(player.Data(), player.account.defences, std::move(result), attack,
             raider.User().CastleLevel());
}

}  // namespace

void AttackWhileAway(ServedPlayer& player) {
  const int64_t lastOnline = player.account.player->profile->previousOnlineTime;
  if (lastOnline <= 0 || player.nowMs - lastOnline < kLeftAlone.count()) return;
  // Evaluated anew for each attack, because Attack moves shieldExpiry. With no earlier shield, the
  // first attack comes 5 h after the player was last online; if the raider wins, the next can come
  // at 21 h, otherwise at 13 h.
  const auto nextTime = [&] {
    return std::max(lastOnline + kLeftAlone.count(), player.account.shieldExpiry);
  };
  const auto isOfThisAbsence = [&](const commands::RespReplay& defence) {
    return std::cmp_greater(defence.battleResult->timestamp, lastOnline);
  };
  // Defences of this absence that are already in the account count toward the limit.
  while (nextTime() < player.nowMs && MayBeAttacked(player) &&
         std::ranges::count_if(player.account.defences, isOfThisAbsence) < kMostAttacks) {
    const model::PlayerTO* raider = ChooseRaider(player);
    if (!raider) return;
    try {
      Attack(player, *raider, nextTime());
    } catch (const std::exception& error) {  // nothing that should keep him from coming back
      // Ends the loop instead of trying again: a failed fight leaves the shield, and so the next
      // moment, unchanged.
      return Logger::WarnCh(kGameLog, "No attack on", player.Clide(), error);
    }
  }
}

}  // namespace vorn
