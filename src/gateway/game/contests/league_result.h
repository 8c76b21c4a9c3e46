// What a league leaves: the members' prizes, the alliance's level, and the history of its wars.
#pragma once

#include <string>

#include "records/forward.h"
#include "records/net/social_ops.h"

namespace vorn {

class ServedPlayer;
struct LeagueSeason;
struct TimedStage;

// Once, at the start of its result.
void SettleLeague(ServedPlayer& player, LeagueSeason& season, const TimedStage& post);

// To the next level.
void Promote(ServedPlayer& player, gateway::AllianceRecord& alliance);
void ClaimPromotion(ServedPlayer& player);  // if it has been earned, and he may

// Its wars and their leagues. Nothing for an unknown alliance.
commands::RespGetRecentAllianceWars DescribeHistory(ServedPlayer& player,
                                                    const std::string& allianceId);

}  // namespace vorn
