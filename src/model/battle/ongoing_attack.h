// What is kept of an attack while it is fought, so that it can go on after a restart.
#pragma once

#include "records/net/battle_ops.h"

namespace vorn {

commands::PlayerToAttackTO BeginCampaignAttack(const commands::ReqStartCampaignBattle& start);
void KeepBattleStart(commands::PlayerToAttackTO& attack,
                     const commands::ReqRecordOngoingBattleStart& start);
void KeepBattleInputs(commands::PlayerToAttackTO& attack,
                      const commands::ReqRecordOngoingBattleInput& tick);

}  // namespace vorn
