// The real gateway inside a client's process, for tests and tools: on free ports, with a data
// folder of its own unless it is given one, with seeded chance, and by the device's clock.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "gateway/server/gateway.h"
#include "system/files/temporary_folder.h"
#include "system/network/listener.h"

namespace vorn {

class ClientProcess;

// The client's sessions from the next on go to that gateway, over the real transport. While the
// line is sound a frame waits for it, so that a call takes the same frames on any machine and no
// driven clock runs away from it.
void PointAtGateway(ClientProcess& process, uint16_t port, const std::string& contentUrl,
                    const std::string& trustStore);

class InProcessGateway {
 public:
  explicit InProcessGateway(GatewayOptions options = {});

  Gateway* operator->() { return &gateway_.value(); }  // while it runs

  // It comes back on the same ports, with its accounts and nothing else.
  void Stop() { gateway_.reset(); }
  void Start();
  bool IsRunning() const { return gateway_.has_value(); }

  const std::string& ContentUrl() const { return contentUrl_; }
  std::string TrustStore() const { return options_.data / Gateway::kCertificateFile; }
  Folder Data() const { return Folder(options_.data); }

  void Admit(ClientProcess& process) const;

 private:
  TemporaryFolder folder_;
  GatewayOptions options_;
  std::vector<ReservedPort> ports_;  // or another program could take them while it is stopped
  std::string contentUrl_;
  std::optional<Gateway> gateway_;
};

}  // namespace vorn
