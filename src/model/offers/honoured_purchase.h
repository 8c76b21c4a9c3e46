// What a purchase with real money does to the user once the server has honoured it. The goods
// themselves come as rewards.
#pragma once

#include "records/forward.h"

namespace vorn {

class UserProfile;

// Many bundles are sold as one product, but not every server says which of them it was.
bool PaysFor(const commands::ConsumePurchaseResult& purchase,
             const config::InAppPurchaseBundle& bundle);

// Counts it in his stats, and for the one offer that it came from. Nothing for an unknown
// product.
void CountHonouredPurchase(UserProfile& user, const commands::ConsumePurchaseResult& purchase);

}  // namespace vorn
