// What a purchase with real money does to the user once the server has honoured it. The goods
// themselves come as rewards.
#pragma once

#include "records/forward.h"

namespace vorn {

class UserProfile;

// Counts it in his stats, and for the one offer that it came from: many sell the same product.
// Nothing for an unknown product.
void CountHonouredPurchase(UserProfile& user, const commands::ConsumePurchaseResult& purchase);

}  // namespace vorn
