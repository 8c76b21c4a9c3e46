// Requirements on who the player is, what the player has reached, and the device.
#pragma once

#include "model/requirements/predicate_cache.h"

namespace vorn {

// Hands over a maker for each kind of requirement that this file knows.
void RegisterPlayerPredicates(const PredicateCache::AddMaker& add);

// Whether he is of that faction, which outlives the predicate.
PredicatePtr MakeFactionPredicate(const config::FactionConfig& faction);

}  // namespace vorn
