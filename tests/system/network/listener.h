// A server socket on a free port of 127.0.0.1, for one connection after the other.
#pragma once

#include <netinet/in.h>
#include <sys/socket.h>

#include <cstdint>
#include <cstdlib>

#include "system/files/file_descriptor.h"

namespace vorn {

class Listener {
 public:
  // `port` only to come back to the port of an earlier one.
  explicit Listener(uint16_t port = 0) : socket_(::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
    const int on = 1;
    ::setsockopt(Get(), SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(port);
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    auto* const plain = reinterpret_cast<sockaddr*>(&address);
    if (::bind(Get(), plain, size) != 0 || ::listen(Get(), 8) != 0 ||
        ::getsockname(Get(), plain, &size) != 0) {
      std::abort();
    }
    port_ = ntohs(address.sin_port);
  }

  int Get() const { return socket_.Get(); }
  uint16_t Port() const { return port_; }
  FileDescriptor Accept() const { return FileDescriptor(::accept(Get(), nullptr, nullptr)); }

 private:
  FileDescriptor socket_;
  uint16_t port_ = 0;
};

}  // namespace vorn
