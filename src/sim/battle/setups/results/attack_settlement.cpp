/*
 * Closes a battle of the user's in two steps: first the record is completed, then it is applied to
 * his profile or campaign node. The order matters, because the outcome is taken from the record as
 * it stands at that moment.
 */
#include "sim/battle/setups/results/attack_settlement.h"

#include "model/progress/user_campaign.h"
#include "records/config/meta.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/inputs/input_recorder.h"
#include "sim/battle/setups/attacks/pvp_world_setup.h"
#include "sim/battle/setups/results/battle_result.h"
#include "sim/world/tile_world.h"

namespace vorn {

SettledAttack SettleAttack(TileWorld& world, UserProfile& user) {
  // Casting to a reference throws std::bad_cast for any other kind of setup, while the pointer
  // cast below gives null for a battle that isn't PvP, and such a battle never advances the
  // streak.
  const auto& setup = dynamic_cast<const AuditedWorldSetup&>(world.Setup());
  const auto* pvp = dynamic_cast<const PVPWorldSetup*>(&setup);
  const BattleDirector& director = *world.BattleDirector();
  const StoredResources& resources =
      director.attackerWon ? setup.rewards.winningResources : setup.rewards.losingResources;

  SettledAttack attack{.result = setup.PopulateToBattleResult(world),
                       .gains = {.stolen = director.StolenResources().List(),
                                 .resources = resources.List(),
                                 .advancesStreak = pvp && pvp->advancePvpBattleStage}};
  if (director.attackerWon) attack.gains.rewards = setup.rewards.winningRewards;
  // Honour comes from the list picked by victory or defeat, and must be in the record before it is
  // applied.
  attack.result.attackerHonourChange = resources.Get(config::ResourceType::Honour);
  ApplyAttackOutcome(user, attack.result, attack.gains);
  return attack;
}

model::BattleResultTO SettleCampaignBattle(TileWorld& world, PlayerCampaignNode& node) {
  model::BattleResultTO log;
  log.campaignGroupId = node.Group().Template().id;
  log.campaignNodeId = node.Template().id;
  // The recorder goes first, as the experience and the power cores are both worked out from the
  // deployments in the log's replay.
  world.FindComponent<InputRecorder>()->PopulateToTO(log);
  world.Setup().AddXpAndReturnTimes(log, world);
  AddPowerCoresToBattleResult(log, world.Setup());
  ApplyCampaignOutcome(node, log, world.BattleDirector()->StolenResources().List());
  return log;
}

}  // namespace vorn
