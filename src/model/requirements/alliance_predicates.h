// Requirements on the player's alliance and the player's place in it. Without one none is met.
#pragma once

#include "model/requirements/predicate_cache.h"

namespace vorn {

// Hands over a maker for each kind of requirement that this file knows.
void RegisterAlliancePredicates(const PredicateCache::AddMaker& add);

}  // namespace vorn
