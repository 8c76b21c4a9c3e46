// The leagues in which alliances rise and fall.
#pragma once

#include <cstdint>
#include <string>

#include "records/forward.h"

namespace vorn {

class GameData;

std::string GetAllianceLeagueName(int32_t level);
const config::LeagueLevelConfig* FindLeagueLevel(const GameData& data, int32_t level);  // or null
// What it brings to battles in a war, a line for each; empty for none.
std::string DescribeLeagueEffects(const config::LeagueLevelConfig& league);

}  // namespace vorn
