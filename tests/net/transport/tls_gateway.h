// A gateway on this machine that speaks frames over real TLS, and misbehaves as the test says.
#pragma once

#include <functional>
#include <mutex>
#include <string>
#include <vector>

#include "net/transport/request_reader.h"
#include "system/network/test_certificate.h"

namespace vorn {

class TlsGateway {
 public:
  // What to do about a request. Nothing at all is a stall.
  struct Reaction {
    std::vector<std::string> pieces;  // each is a TLS record of its own
    bool hangUp = false;
  };
  // Runs on the gateway's threads, one call at a time.
  using Script = std::function<Reaction(const NetworkRequest&)>;

  TlsGateway(const TestCertificate& certificate, Script script)
      : script_(std::move(script)),
        server_(certificate, 0, [this](ServerStream& stream) { Serve(stream); }) {}

  uint16_t Port() const { return server_.Port(); }
  int Connections() const { return server_.Connections(); }
  void RefuseConnections(bool refuse) { server_.RefuseConnections(refuse); }
  std::vector<NetworkRequest> Requests() const {
    const std::lock_guard lock(mutex_);
    return requests_;
  }

 private:
  void Serve(ServerStream& stream) {
    RequestReader requests(stream);
    while (const auto request = requests.Next()) {
      const Reaction reaction = React(*request);
      for (const std::string& piece : reaction.pieces) stream.Write(piece);
      if (reaction.hangUp) return;
    }
  }

  Reaction React(const NetworkRequest& request) {
    const std::lock_guard lock(mutex_);
    requests_.push_back(request);
    return script_(request);
  }

  const Script script_;
  mutable std::mutex mutex_;
  std::vector<NetworkRequest> requests_;
  TlsServer server_;
};

inline std::string ReplyTo(const NetworkRequest& request, std::string_view payload,
                           network::ServerClientMessageHeader header = {}) {
  header.tokenid = request.header.tokenid;
  return WriteReplyFrame(header, payload);
}

}  // namespace vorn
