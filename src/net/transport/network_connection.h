// One connection to the gateway. Threads of its own connect, read and write, so that its owner
// never waits. It knows nothing of calls or time-outs, and is never opened again.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <thread>

#include "net/transport/network.h"
#include "net/transport/network_configuration.h"

namespace vorn {

class NetworkConnection {
 public:
  explicit NetworkConnection(const NetworkConfiguration& configuration);  // starts to connect
  ~NetworkConnection();                                                   // closes it
  NetworkConnection(const NetworkConnection&) = delete;
  NetworkConnection& operator=(const NetworkConnection&) = delete;

  // What came whole before the connection failed is not lost: it counts as connected until that is
  // taken. A gateway may well hang up right after a redirect.
  ConnectionInfo Info() const;
  NetworkState State() const { return Info().state; }

  // Its last sign of life, by the device's clock; sending is none.
  DateTime LastActivityTime() const;
  std::string ErrorMessage() const;  // why it failed; empty if the peer just hung up

  void Send(std::string frame);
  std::optional<std::string> PopReceivedMessage();  // the body of the oldest frame

 private:
  class Line;

  const std::shared_ptr<Line> line_;  // a thread that is looking up the host may outlive this
  std::thread thread_;
};

}  // namespace vorn
