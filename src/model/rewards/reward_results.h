// What came of applying a reward to the player.
#pragma once

#include <optional>

#include "model/context/home_world.h"
#include "records/forward.h"

namespace vorn {

struct RewardResults {
  bool applied = false;
  std::optional<PlacedBuilding> building = {};  // for a reward that is one

  // What the server is told of it.
  commands::RewardClaimDataTO PopulateToTO() const;
};

}  // namespace vorn
