// A server socket on 127.0.0.1: no other machine can reach it.
#pragma once

#include <cstdint>

#include "system/files/file_descriptor.h"

namespace vorn {

class Listener {
 public:
  // Port 0 is any free one. Throws SocketError.
  explicit Listener(uint16_t port = 0);

  int Get() const { return socket_.Get(); }
  uint16_t Port() const { return port_; }

  // Waits for the next connection. Empty once the socket is shut down.
  FileDescriptor Accept() const;

 private:
  FileDescriptor socket_;
  uint16_t port_ = 0;
};

}  // namespace vorn
