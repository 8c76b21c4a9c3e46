// What analytics hear when a player lacks something and is offered a remedy.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "model/requirements/requirement_context.h"

namespace vorn {

// The id of what the player wants to have; empty when that is unknown.
std::string GetItemId(const RequirementContext& context);

// Ties the analytics events of one purchase together.
std::string NewTransactionId(const RequirementContext& context);

// `lacking` is the name of a resource or "Builder", `price` what the missing amount would cost.
void TrackInsufficient(const RequirementContext& context, std::string_view lacking, int32_t price,
                       const std::string& transactionId);

}  // namespace vorn
