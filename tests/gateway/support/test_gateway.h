// The real gateway inside the test's process: on free ports, with a data folder of its own, seeded
// chance, and by the device's clock, which a TestClient drives.
//
//   TestClient client({.start = Start::LoggedOut});  // first, since it sets the clock
//   TestGateway gateway;                             // or ({.content = folder.PathOf("")})
//   gateway.LogIn(client);
//   gateway->faults.Add("gameservice", LineFault::LoseReply);
//   gateway->Content().faults.Add("shared.assetbundle", DownloadFault::Cut, /*times=*/2);
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "gateway/server/gateway.h"
#include "net/login.h"
#include "system/files/temporary_folder.h"

namespace vorn {

class ClientProcess;
class TestClient;

// The client's sessions from the next on go to that gateway, over the real transport. While the
// line is sound a frame waits for it, so that a call takes the same frames on any machine and no
// driven clock runs away from it.
void PointAtGateway(ClientProcess& process, uint16_t port, const std::string& contentUrl,
                    const std::string& trustStore);

class TestGateway {
 public:
  explicit TestGateway(GatewayOptions options = {});

  Gateway* operator->() { return &gateway_.value(); }

  // It comes back on the same ports, with its accounts and nothing else.
  void Stop() { gateway_.reset(); }
  void Start();

  const std::string& ContentUrl() const { return contentUrl_; }
  std::string TrustStore() const { return options_.data / Gateway::kCertificateFile; }
  Folder Data() const { return Folder(options_.data); }

  void Admit(ClientProcess& process) const;
  // Admits the client, restarts it and logs in.
  Login::Outcome LogIn(TestClient& client) const;

 private:
  TemporaryFolder folder_;
  GatewayOptions options_;
  std::string contentUrl_;
  std::optional<Gateway> gateway_;
};

}  // namespace vorn
