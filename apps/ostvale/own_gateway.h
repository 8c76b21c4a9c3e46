// The stand-in for the game's servers as a child process, which ends with this object, or with the
// game if that is killed. A Ctrl-C doesn't reach it, so that the game can still send what it has.
#pragma once

#include <sys/types.h>

#include <cstdint>
#include <filesystem>
#include <stdexcept>

#include "app/game.h"
#include "system/files/file_descriptor.h"

namespace vorn {

// Thrown when it has said why, on the standard error.
struct GatewayDidNotStart : std::runtime_error {
  GatewayDidNotStart() : runtime_error("the gateway did not start") {}
};

class OwnGateway {
 public:
  // It is listening when this returns. Port 0 is any free one. A quiet one logs only errors.
  OwnGateway(const std::filesystem::path& data, uint16_t port, bool quiet);
  ~OwnGateway() { End(); }
  OwnGateway(const OwnGateway&) = delete;
  OwnGateway& operator=(const OwnGateway&) = delete;

  const ServerAddress& Address() const { return address_; }

 private:
  int End();  // as waitpid tells it

  pid_t process_ = 0;
  FileDescriptor output_;
  ServerAddress address_;
};

}  // namespace vorn
