// Requirements on a running world: its variables, the attacker's mana, a side's troops. None holds
// without a world.
#pragma once

#include "model/requirements/predicate_cache.h"

namespace vorn {

// The world that asks, or else the one on the screen; null when there is neither.
const RequirementWorld* GetWorld(const RequirementContext& context);

void RegisterWorldPredicates(const PredicateCache::AddMaker& add);

}  // namespace vorn
