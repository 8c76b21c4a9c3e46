// The bases that an alliance raids in an event. One member at a time attacks a base, which keeps
// the damage. Now and then it is the turn of one of the gateway's own players.
#pragma once

#include <string>
#include <vector>

#include "records/gateway/game.h"
#include "records/net/battle_ops.h"

namespace vorn {

class ServedPlayer;

commands::RespLockRaidBase LockRaidBase(ServedPlayer& player, const commands::ReqLockRaidBase& by);
// Nothing unless the lock is his.
void UnlockRaidBase(ServedPlayer& player, const commands::ReqUnlockRaidBase& by);
commands::RespScoutRaidBase ScoutRaidBase(ServedPlayer& player,
                                          const commands::ReqScoutRaidBase& request);
commands::RespAttackRaidBase AttackRaidBase(ServedPlayer& player,
                                            const commands::ReqAttackRaidBase& request);
// The damage counts only as long as he holds the lock.
commands::LockAttemptStatus DamageRaidBase(ServedPlayer& player, const commands::ReqSaveRaid& save);

commands::RespAllianceRaidBaseStats DescribeRaidBases(
    ServedPlayer& player, const commands::ReqAllianceRaidBaseStats& request);

// Who has done how much to a base. Null for one that nobody has been at.
const std::vector<gateway::RaidDamage>* FindRaidDamage(const gateway::AllianceRecord& alliance,
                                                       const std::string& eventId,
                                                       const std::string& baseId);

}  // namespace vorn
