// Helps a player who can't pay a price: to more storage, to a purchase of just what is missing, or
// to the shop for premium currency.
#pragma once

#include <string>
#include <vector>

#include "model/requirements/base_predicate.h"
#include "records/config/values.h"

namespace vorn {

// `message` is for a resource that money can't buy.
void OfferMissingResources(const RequirementContext& context,
                           const std::vector<config::Resource>& costs, const std::string& message,
                           BasePredicate::Done done);

}  // namespace vorn
