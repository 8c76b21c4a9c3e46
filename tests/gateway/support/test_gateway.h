// The real gateway for a TestClient, whose clock it goes by.
//
//   TestClient client({.start = Start::LoggedOut});  // first, since it sets the clock
//   TestGateway gateway;                             // or ({.content = folder.PathOf("")})
//   gateway.LogIn(client);
//   gateway->faults.Add("gameservice", LineFault::LoseReply);
//   gateway->Content().faults.Add("shared.assetbundle", DownloadFault::Cut, /*times=*/2);
#pragma once

#include "gateway/testing/in_process_gateway.h"
#include "net/login.h"

namespace vorn {

class TestClient;

class TestGateway : public InProcessGateway {
 public:
  explicit TestGateway(GatewayOptions options = {});  // it trusts the TestStoreKey

  // Admits the client, restarts it and logs in.
  Login::Outcome LogIn(TestClient& client) const;
};

}  // namespace vorn
