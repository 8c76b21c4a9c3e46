#include "system/network/listener.h"

#include <netinet/in.h>
#include <sys/socket.h>

#include <cerrno>
#include <chrono>
#include <string>
#include <thread>

#include "system/network/client_stream.h"

namespace vorn {
namespace {

[[noreturn]] void ThrowTaken(uint16_t port) {
  const int error = errno;
  throw SocketError(error, std::generic_category(), "can't listen on port " + std::to_string(port));
}

}  // namespace

ReservedPort::ReservedPort(uint16_t port)
    : socket_(::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
  const int on = 1;
  ::setsockopt(Socket(), SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(port);
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  socklen_t size = sizeof address;
  auto* const plain = reinterpret_cast<sockaddr*>(&address);
  if (::bind(Socket(), plain, size) != 0 || ::getsockname(Socket(), plain, &size) != 0) {
    ThrowTaken(port);
  }
  port_ = ntohs(address.sin_port);
}

Listener::Listener(uint16_t port) : port_(port) {
  if (::listen(Get(), 8) != 0) ThrowTaken(Port());
}

FileDescriptor Listener::Accept() const {
  for (;;) {
    FileDescriptor peer(::accept4(Get(), nullptr, nullptr, SOCK_CLOEXEC));
    if (peer || errno == EINVAL || errno == EBADF) return peer;
    // All else passes: a peer that has left already, a lack of descriptors.
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
}

}  // namespace vorn
