// What the level of the castle allows a player to build, and what a higher one would.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

#include "records/forward.h"

namespace vorn {

class TileWorld;

// One line of buildings that a castle level opens up.
struct BuildingCastleUnlock {
  const config::BuildingTemplate* building = nullptr;  // the new level, if there is one
  int32_t addCount = 0;                                // so many more may be built
  bool isNew = false;                                  // none could be before
  bool changedLevel = false;
};

// With those put aside while editing, without one that is only being placed.
int32_t CountBuildingsByUpgradePath(const TileWorld& world, std::string_view pathId);

using BuildingTemplates = std::span<const config::BuildingTemplate* const>;

// What the step to `targetLevel` brings, 0 meaning the next: for the lines `onSale`, which is what
// the player's shop shows, then for the others that stand in his base, `home`.
std::vector<BuildingCastleUnlock> FindBuildingsUnlocked(const TileWorld& home,
                                                        BuildingTemplates onSale,
                                                        int32_t currentLevel, int32_t targetLevel);
// From the level that the castle has.
std::vector<BuildingCastleUnlock> FindBuildingsUnlocked(const TileWorld& home,
                                                        BuildingTemplates onSale,
                                                        int32_t targetLevel);

}  // namespace vorn
