// Finds a player an opponent among the gateway's own, and sets the stakes of their battle.
#pragma once

#include "records/box.h"
#include "records/forward.h"
#include "records/net/battle_ops.h"

namespace vorn {

class GameData;
class ServedPlayer;
class StoredResources;

// Each win in a row leads to the zone's next opponent, round and round. Null when it has none.
veskel::Box<commands::PlayerToAttackTO> FindOpponent(ServedPlayer& player,
                                                     const commands::ReqFindPlayerToAttack& search);

// With a record for each building that holds some of it.
model::RaidableTO SpreadLoot(const GameData& data, const config::VillageLayout& layout,
                             const StoredResources& loot, bool includeMines);

// What the player's next battle brings, by his castle and his wins in a row. Null without a table.
const config::PVPBattleConfig* FindStakes(ServedPlayer& player);

}  // namespace vorn
