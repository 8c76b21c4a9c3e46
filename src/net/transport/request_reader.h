// The requests that come over one connection, for the gateway's end of it.
#pragma once

#include <optional>

#include "net/transport/frames.h"
#include "system/network/tls_server.h"

namespace vorn {

class RequestReader {
 public:
  // Anybody may connect. Until he is trusted he gets no time to be silent.
  explicit RequestReader(ServerStream& stream) : stream_(stream) {
    constexpr size_t kMaxBytes = 4 << 20;  // a batch with a long battle has some 25,000
    splitter_.maxBytes = kMaxBytes;
  }
  void Trust() { stream_.WaitForever(); }

  // Waits for it. None once the connection has ended; garbage throws FrameError.
  std::optional<NetworkRequest> Next() {
    for (;;) {
      if (const auto body = splitter_.NextBody()) return ReadRequestFrame(*body);
      const std::string bytes = stream_.Read();
      if (bytes.empty()) return std::nullopt;
      splitter_.Append(bytes);
    }
  }

 private:
  ServerStream& stream_;
  FrameSplitter splitter_;
};

}  // namespace vorn
