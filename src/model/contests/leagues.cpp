/*
 * Finds an alliance league by its level and puts its name and effects into words for the player.
 */
#include "model/contests/leagues.h"

#include <fmt/ranges.h>

#include <iterator>
#include <vector>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/text/lang.h"

namespace vorn {

std::string GetAllianceLeagueName(int32_t level) {
  // Level 3 looks up "league-3", with "League 3" as the default text.
  const std::string number = std::to_string(level);
  return Lang::Tran("league-" + number, "League " + number);
}

const config::LeagueLevelConfig* FindLeagueLevel(const GameData& data, int32_t level) {
  return Find(data.leagueLevels,
              [level](const config::LeagueLevelConfig& league) { return league.level == level; });
}

std::string DescribeLeagueEffects(const config::LeagueLevelConfig& league) {
  std::vector<std::string> effects;
  // An effect without a text still takes up a line, as an empty one.
  for (const config::LeagueEffects& effect : league.additionalEffects) {
    effects.push_back(Lang::Tran(effect.effectDescription, ""));
  }
  return fmt::format("{}", fmt::join(effects, "\n"));
}

}  // namespace vorn
