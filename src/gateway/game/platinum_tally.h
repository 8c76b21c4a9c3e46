// How much platinum players come by in a day, for the leaderboards of today and of yesterday.
#pragma once

#include <cstdint>

#include "records/forward.h"

namespace vorn {

class ServedPlayer;

void CountPlatinum(ServedPlayer& player, int32_t gained);  // nothing when he has lost some
int32_t GetPlatinumOfDay(const ServedPlayer& player, const gateway::Account& of, int32_t daysAgo);

}  // namespace vorn
