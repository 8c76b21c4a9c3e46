#include "gateway/support/test_gateway.h"

#include "gateway/support/test_store.h"
#include "net/support/test_client.h"

namespace vorn {

TestGateway::TestGateway(GatewayOptions options) : InProcessGateway(std::move(options)) {
  Data().Below(Gateway::kStoreKeysFolder).Write(TestStoreKey().PublicKey(), "");
}

Login::Outcome TestGateway::LogIn(TestClient& client) const {
  Admit(client.process);
  client.Restart();
  return client.LogIn();
}

}  // namespace vorn
