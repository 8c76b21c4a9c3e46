// The levels that troops reach by what a battle has taught them.
#pragma once

#include <optional>
#include <vector>

#include "records/net/model.h"

namespace vorn {

class TileWorld;

struct TroopGain {
  model::TroopExperienceEarnedTO earned;
  std::optional<model::TroopLevelTO> before;  // the troop's record from before the battle
};

// Those of the user's troops that have reached a new level in this battle of his.
std::vector<TroopGain> FindNewLevels(TileWorld& battle);

// Raises the troops of that battle, one command for each level, so that nothing is lost if the
// player leaves now. If he has to decide on a price, he is asked at home.
void RaiseToEarnedLevels(TileWorld& battle);

}  // namespace vorn
