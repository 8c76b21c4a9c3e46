#include "model/battle/ongoing_attack.h"

namespace vorn {

commands::PlayerToAttackTO BeginCampaignAttack(const commands::ReqStartCampaignBattle& start) {
  return {.battleType = config::BattleType::BTCampaign,
          .campaignGroupId = start.campaignGroupId,
          .initialBattleSetup = start.initialBattleSetup};
}

void KeepBattleStart(commands::PlayerToAttackTO& attack,
                     const commands::ReqRecordOngoingBattleStart& start) {
  attack.progress = start.battleReplay;
  attack.initialBattleSetup = nullptr;  // he may have changed his squad since the search
}

void KeepBattleInputs(commands::PlayerToAttackTO& attack,
                      const commands::ReqRecordOngoingBattleInput& tick) {
  auto& inputs = attack.progress.Ensure().inputs;
  inputs.insert(inputs.end(), tick.inputs.begin(), tick.inputs.end());
}

}  // namespace vorn
