// Several requirements as one.
#pragma once

#include <vector>

#include "model/requirements/base_predicate.h"

namespace vorn {

// One that holds when all hold. The nulls are left out: none left gives null, and a single one is
// given back as it is.
PredicatePtr CreateAnd(std::vector<PredicatePtr> predicates);
// Likewise, but one of them is enough.
PredicatePtr CreateOr(std::vector<PredicatePtr> predicates);

// That of a record. Its parts stand in the record's order, null where there is no predicate.
PredicatePtr CreateCombinator(const config::RequirementCombinator& record,
                              std::vector<PredicatePtr> parts);

}  // namespace vorn
