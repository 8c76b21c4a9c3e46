// Requirements that time alone fulfils. Whoever watches one is called when that is due.
#pragma once

#include "model/requirements/predicate_cache.h"

namespace vorn {

class ModelContext;

// Hands over a maker for each kind of requirement that this file knows.
void RegisterTimePredicates(const PredicateCache::AddMaker& add);

// From now on the player counts as having just fought.
void SetFakeBattleTime(ModelContext& context);

}  // namespace vorn
