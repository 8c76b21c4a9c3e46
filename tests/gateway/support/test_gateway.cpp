#include "gateway/support/test_gateway.h"

#include "net/support/test_client.h"

namespace vorn {

Login::Outcome TestGateway::LogIn(TestClient& client) const {
  Admit(client.process);
  client.Restart();
  return client.LogIn();
}

}  // namespace vorn
