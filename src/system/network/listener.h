// A server socket on 127.0.0.1: no other machine can reach it.
#pragma once

#include <cstdint>

#include "system/files/file_descriptor.h"

namespace vorn {

// While it lives nobody who asks for any free port is given this one, but whoever names it may
// listen on it, and again after he stopped.
class ReservedPort {
 public:
  // Port 0 is any free one. Throws SocketError.
  explicit ReservedPort(uint16_t port = 0);

  int Socket() const { return socket_.Get(); }
  uint16_t Port() const { return port_; }

 private:
  FileDescriptor socket_;
  uint16_t port_ = 0;
};

class Listener {
 public:
  // Port 0 is any free one. Throws SocketError.
  explicit Listener(uint16_t port = 0);

  int Get() const { return port_.Socket(); }
  uint16_t Port() const { return port_.Port(); }

  // Waits for the next connection. Empty once the socket is shut down.
  FileDescriptor Accept() const;

 private:
  ReservedPort port_;
};

}  // namespace vorn
