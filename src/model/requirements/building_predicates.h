// Requirements on the home base: the castle, the buildings, and whether a given one is of a kind.
#pragma once

#include <cstdint>

#include "model/requirements/predicate_cache.h"

namespace vorn {

// Hands over a maker for each kind of requirement that this file knows.
void RegisterBuildingPredicates(const PredicateCache::AddMaker& add);

// The castle must have that level. Below 1 it always has, but for -1, which is never met.
PredicatePtr CreateCastleLevelPredicate(int32_t castleLevel);

// Null when the player may always have another building of that line.
PredicatePtr CreateCastleLevelPredicateForAnother(const config::BuildingTemplate& building,
                                                  const PlayerProfile& profile);

// A building of the line has reached the level, and no work on it is under way.
PredicatePtr CreateBuildingPredicate(const config::BuildingUpgradePath* upgradePath,
                                     int32_t minLevel);

}  // namespace vorn
