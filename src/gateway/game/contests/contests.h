// All contests that a player is in, of whatever type.
#pragma once

#include <vector>

#include "records/net/contest.h"
#include "records/net/social_ops.h"

namespace vorn {

class ServedPlayer;

// Brings them to the player's time, and tells him of each stage that has begun.
void AdvanceContests(ServedPlayer& player);
// As they stand now. One in which he is in no stage isn't among them.
std::vector<model::ContestTO> DescribeContests(ServedPlayer& player);
// What goes on in the alliance that he has just joined.
void EnterWithAlliance(ServedPlayer& player, commands::RespClaimMembership& joined);

}  // namespace vorn
