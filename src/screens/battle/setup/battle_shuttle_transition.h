// Has the player put his squad together for a battle, in the shuttle's 3D scene.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "foundation/time/date_time.h"
#include "records/forward.h"

namespace vorn {

struct SquadQuestion {
  const config::Resource* costToBattle = nullptr;  // copied; null: the battle is free
  int32_t recommendedPower = 0;                    // 0: none is shown
  bool allowAltFaction = true;
  bool showCombiner = true;
  bool isOnLadder = false;  // against other players, but for no war: a tournament counts it
  std::optional<DateTime> expiry = {};  // until when he may go, as for the lock of a raid base
  // What he is asked before the squad goes, as of now; none: nothing.
  std::function<std::optional<std::string>()> confirmation = {};
  std::function<void()> onConfirm;  // instead of closing; it is called while the dialog is open
  // Whether all that can follow is a travel. Then the world behind it is taken down for the stage.
  bool leadsToTravel = false;
};

// It outlives the dialog, and changes while that is open.
struct SquadAnswer {
  bool closed = false;
  bool confirmed = false;
  bool expired = false;
};
using SquadAnswerPtr = std::shared_ptr<const SquadAnswer>;

inline bool IsDecided(const SquadAnswerPtr& answer) {
  return answer->closed;
}
inline bool GoesOn(const SquadAnswerPtr& answer) {
  return answer->confirmed;
}

namespace BattleShuttleTransition {

// If there is no such screen, the squad is confirmed at once as it is.
SquadAnswerPtr Show(SquadQuestion question);

}  // namespace BattleShuttleTransition

}  // namespace vorn
