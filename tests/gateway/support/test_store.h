// The store that the gateways of these tests trust, and its receipts.
#pragma once

#include <cstdint>
#include <string>

#include "system/digest/signing_key.h"

namespace vorn {

const SigningKey& TestStoreKey();

std::string SignedReceipt(const std::string& orderId, const std::string& productId,
                          const std::string& clide, const SigningKey& key = TestStoreKey(),
                          int64_t purchaseTime = 1000);

}  // namespace vorn
