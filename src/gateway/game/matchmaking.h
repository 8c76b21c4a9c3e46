// Finds a player an opponent among the gateway's own, and sets the stakes of their battle.
#pragma once

#include "records/box.h"
#include "records/net/battle_ops.h"

namespace vorn {

class ServedPlayer;

// Each win in a row leads to the zone's next opponent, round and round. Null when it has none.
veskel::Box<commands::PlayerToAttackTO> FindOpponent(ServedPlayer& player,
                                                     const commands::ReqFindPlayerToAttack& search);

// What the player's next battle brings, by his castle and his wins in a row. Null without a table.
const config::PVPBattleConfig* FindStakes(ServedPlayer& player);

}  // namespace vorn
