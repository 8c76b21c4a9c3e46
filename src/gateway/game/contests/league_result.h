// What a league leaves: the members' prizes, the alliance's level, and the history of its wars.
#pragma once

#include <string>

#include "records/net/social_ops.h"

namespace vorn {

class ServedPlayer;
struct LeagueSeason;
struct TimedStage;

// Once, at the start of its result.
void SettleLeague(ServedPlayer& player, LeagueSeason& season, const TimedStage& post);

const config::ContestTemplate* FindOpenLeague(ServedPlayer& player);  // for his alliance's level
// To the next level, once it has been earned.
void ClaimPromotion(ServedPlayer& player);

// Its wars and their leagues. Nothing for an unknown alliance.
commands::RespGetRecentAllianceWars DescribeHistory(ServedPlayer& player,
                                                    const std::string& allianceId);

}  // namespace vorn
