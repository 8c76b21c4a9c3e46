/*
 * Maps a battle's result to its rules by three questions: whether it names a contest node, whether
 * its type is campaign, and whether it is a raid.
 */
#include "sim/battle/setups/battle_rules.h"

#include "config/game_data.h"
#include "model/contests/leagues.h"
#include "records/net/model.h"

namespace vorn {

BattleRules GetBattleRules(const GameData& data, const model::BattleResultTO& battle) {
  const bool isWar = !battle.contestNodeId.empty();
  const bool isCampaign = battle.type == config::BattleType::BTCampaign;
  const bool isRaid = battle.type == config::BattleType::BTAllianceRaid;
  // For campaigns and raids the 0 is a set value, unlike an empty optional, which would let the
  // charges go by the clock.
  BattleRules rules{.canHaveUpgradingState = !isWar,
                    .snapshotTimestamp = isCampaign || isRaid ? 0 : battle.snapshotTimestamp,
                    .takesOutpostTroopsFromLayout = isCampaign,
                    .hasStrongholdDamage = !isRaid,
                    .countsHealth = isRaid};
  if (isWar && battle.attackerAlliance) {
    rules.league = FindLeagueLevel(data, battle.attackerAlliance->league);
  }
  if (battle.replay) rules.castleLevel = battle.replay->roostLevel;
  return rules;
}

}  // namespace vorn
