// Values that differ between servers, builds and devices. Each is a list of entries that say where
// they apply, and the one that fits the running client best counts:
//
//   Resolve(Config::Features().someSwitch, false)
#pragma once

#include <string_view>
#include <vector>

#include "config/environment/app_config.h"
#include "records/config/enums.h"

namespace vorn {

// How well an entry fits, from 1 to 5; 0 when it doesn't apply.
int MatchesEnv(std::string_view serverEnv, std::string_view clientEnv,
               config::DevicePlatform platform, std::string_view envGroup,
               AppConfig& app = AppConfig::Instance());

// Of entries that fit equally well the first counts; without any it is `byDefault`.
template <class Entry>
auto Resolve(const std::vector<Entry>& entries, decltype(Entry::value) byDefault,
             AppConfig& app = AppConfig::Instance()) {
  int bestScore = 0;
  auto result = std::move(byDefault);
  for (const Entry& entry : entries) {
    const int score =
        MatchesEnv(entry.environment, entry.buildEnv, entry.platform, entry.envGroup, app);
    if (score <= bestScore) continue;
    bestScore = score;
    result = entry.value;
  }
  return result;
}

}  // namespace vorn
