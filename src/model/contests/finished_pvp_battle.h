// What the contests need to know of an attack on another player, once its result is in force.
#pragma once

#include <cstdint>
#include <string>

namespace vorn {

struct FinishedPvpBattle {
  std::string battleId = {};
  std::string contestNodeId = {};      // of the base in a war; empty outside one
  bool advancePvpBattleStage = false;  // it counts on the ladder of battle zones
  bool won = false;
  int32_t honour = 0;  // that the outcome brought; the player has it already
};

}  // namespace vorn
