// The bases that an alliance raids in an event. One member at a time attacks a base, which keeps
// the damage. Now and then it is the turn of one of the gateway's own players, who scores as much
// as he takes from it.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "gateway/game/contests/alliance_events.h"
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
struct RaidGain {
  float share = 0;     // of the whole base
  int32_t points = 0;  // as the player is shown them
};
// Of a battle that went on without him, at the player's time, whoever has the base since. None if
// it no longer counts.
std::optional<RaidGain> DamageRaidBaseUnattended(ServedPlayer& player,
                                                 const commands::ReqSaveRaid& save);
// What he has paid for a battle. False if there is no such base any more.
bool ReturnRaidToken(ServedPlayer& player, const std::string& eventId, const std::string& baseId);

// What the gateway's own players have done to the alliance's bases since this was last asked, up to
// the player's time.
std::vector<EventScore> VisitRaidBases(ServedPlayer& player, gateway::AllianceRecord& alliance,
                                       const liveconfig::PointsEvent& event);
// What they have done by then in an alliance of their own, whose bases nobody sees.
std::vector<EventScore> ListRaidScoresOfBots(const ServedPlayer& player,
                                             const gateway::AllianceRecord& alliance,
                                             const liveconfig::PointsEvent& event, int64_t time);

commands::RespAllianceRaidBaseStats DescribeRaidBases(
    ServedPlayer& player, const commands::ReqAllianceRaidBaseStats& request);

// Who has done how much to a base. Null for one that nobody has been at.
const std::vector<gateway::RaidDamage>* FindRaidDamage(const gateway::AllianceRecord& alliance,
                                                       const std::string& eventId,
                                                       const std::string& baseId);

}  // namespace vorn
