/*
 * Puts the test store's public key among the gateway's store keys, and admits a client's process
 * before logging it in anew.
 */
#include "gateway/support/test_gateway.h"

#include "gateway/support/next_frame_ui.h"
#include "gateway/support/test_store.h"

namespace vorn {

TestGateway::TestGateway(GatewayOptions options) : InProcessGateway(std::move(options)) {
  Data().Below(Gateway::kStoreKeysFolder).Write(TestStoreKey().PublicKey(), "");
}

Login::Outcome TestGateway::LogIn(TestClient& client) const {
  Admit(client.process);
  return LogInAnew(client);
}

}  // namespace vorn
