/*
 * Signs receipts with a key made once per process, so the gateway and the receipts agree on it.
 */
#include "gateway/support/test_store.h"

#include <nlohmann/json.hpp>

namespace vorn {

const SigningKey& TestStoreKey() {
  static const SigningKey key = SigningKey::Make();
  return key;
}

std::string SignedReceipt(const std::string& orderId, const std::string& productId,
                          const std::string& clide, const SigningKey& key, int64_t purchaseTime) {
  const nlohmann::json record = {{"orderId", orderId},
                                 {"productId", productId},
                                 {"purchaseTime", purchaseTime},
                                 {"developerPayload", clide}};
  // The signature covers the very text that is sent: dumping the same record twice gives the same
  // string.
  return nlohmann::json{{"originalJson", record.dump()}, {"signature", key.Sign(record.dump())}}
      .dump();
}

}  // namespace vorn
