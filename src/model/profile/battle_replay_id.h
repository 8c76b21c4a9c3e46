// By which the server finds the stored replay of a player's attack.
#pragma once

#include <string>

#include "records/config/enums.h"

namespace vorn {

struct BattleReplayId {
  std::string attackClide;
  std::string replayId;
  config::BattleType battleType = config::BattleType::BTUnknown;
};

}  // namespace vorn
