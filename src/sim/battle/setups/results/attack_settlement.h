// A battle of the user's has ended: its record is made, and its outcome becomes his.
#pragma once

#include "model/battle/battle_outcome.h"
#include "records/net/model.h"

namespace vorn {

class TileWorld;

struct SettledAttack {
  model::BattleResultTO result;
  AttackGains gains;
};

// For a world of an AuditedWorldSetup: against a player, in a war or in a raid.
SettledAttack SettleAttack(TileWorld& world, UserProfile& user);

// Gives the battle's log.
model::BattleResultTO SettleCampaignBattle(TileWorld& world, PlayerCampaignNode& node);

}  // namespace vorn
