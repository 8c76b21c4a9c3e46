// Takes TLS connections on 127.0.0.1 and serves each on a thread of its own.
#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <list>
#include <mutex>
#include <string>
#include <string_view>
#include <thread>

#include "system/network/certificate.h"
#include "system/network/listener.h"

namespace vorn {

// The server's end of one connection. Its calls block. One that is silent for 15 s is ended, unless
// it is told to wait forever.
class ServerStream {
 public:
  explicit ServerStream(ssl_st& ssl) : ssl_(ssl) {}

  std::string Read();  // the next bytes; empty once the connection has ended
  // What can't be written is lost, and the next Read tells.
  void Write(std::string_view bytes);
  void WaitForever();

 private:
  ssl_st& ssl_;
};

class TlsServer {
 public:
  // The connection ends when it returns. What it throws is logged, and harms no other.
  using Serve = std::function<void(ServerStream&)>;

  // Port 0 is any free one. Throws SocketError.
  TlsServer(Certificate certificate, uint16_t port, Serve serve);
  ~TlsServer();  // cuts all connections and waits for their threads

  uint16_t Port() const { return listener_.Port(); }
  int Connections() const { return connections_; }  // accepted so far

  void CutConnections();
  // From now on, or no longer, a connection is closed as soon as it comes.
  void RefuseConnections(bool refuse) { refusing_ = refuse; }

 private:
  struct Peer {
    FileDescriptor socket;
    std::atomic<bool> done = false;
    std::jthread thread;
  };

  void AcceptAll();
  void Talk(Peer& peer);

  const Certificate certificate_;
  const Serve serve_;
  Listener listener_;
  std::atomic<int> connections_ = 0;
  std::atomic<bool> refusing_ = false;
  std::mutex peersMutex_;
  std::list<Peer> peers_;
  std::thread acceptor_;
};

}  // namespace vorn
