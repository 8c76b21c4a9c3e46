// Has the player put his squad together for a battle, in the shuttle's 3D scene.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "records/forward.h"

namespace vorn {

struct SquadQuestion {
  const config::Resource* costToBattle = nullptr;  // copied; null: the battle is free
  int32_t recommendedPower = 0;                    // 0: none is shown
  bool allowAltFaction = true;
  bool showCombiner = true;
  std::function<void()> onConfirm;  // instead of closing; it is called while the dialog is open
};

// It outlives the dialog, and changes while that is open.
struct SquadAnswer {
  bool closed = false;
  bool confirmed = false;
};

namespace BattleShuttleTransition {

// Null if there is no such screen: the battle begins with the squad as it is.
std::shared_ptr<const SquadAnswer> Show(SquadQuestion question);

}  // namespace BattleShuttleTransition

}  // namespace vorn
