// A gateway on this machine that speaks frames over real TLS, and misbehaves as the test says.
#pragma once

#include <netinet/tcp.h>
#include <signal.h>

#include <atomic>
#include <functional>
#include <list>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "net/transport/frames.h"
#include "system/network/listener.h"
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
      : certificate_(certificate), script_(std::move(script)) {}

  ~TlsGateway() {
    ::shutdown(listener_.Get(), SHUT_RDWR);
    acceptor_.join();
    for (const Peer& peer : peers_) ::shutdown(peer.socket.Get(), SHUT_RDWR);
  }

  uint16_t Port() const { return listener_.Port(); }
  int Connections() const { return connections_; }
  std::vector<NetworkRequest> Requests() const {
    const std::lock_guard lock(mutex_);
    return requests_;
  }

 private:
  struct Peer {
    FileDescriptor socket;
    std::jthread thread;
  };

  void AcceptAll() {
    // Only for the gateway's threads: the client has to survive a closed socket by itself.
    sigset_t pipe;
    sigemptyset(&pipe);
    sigaddset(&pipe, SIGPIPE);
    pthread_sigmask(SIG_BLOCK, &pipe, nullptr);

    while (FileDescriptor accepted = listener_.Accept()) {
      ++connections_;
      const int socket = accepted.Get();
      const int on = 1;
      ::setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
      peers_.push_back({std::move(accepted), std::jthread([this, socket] {
                          if (const auto ssl = certificate_.Accept(socket)) Serve(ssl.get());
                          ::shutdown(socket, SHUT_WR);
                        })});
    }
  }

  void Serve(SSL* ssl) {
    FrameSplitter splitter;
    char block[4096];
    for (int count; (count = SSL_read(ssl, block, sizeof block)) > 0;) {
      splitter.Append({block, static_cast<size_t>(count)});
      while (const auto body = splitter.NextBody()) {
        const Reaction reaction = React(ReadRequestFrame(*body));
        for (const std::string& piece : reaction.pieces) {
          SSL_write(ssl, piece.data(), static_cast<int>(piece.size()));
        }
        if (reaction.hangUp) return;
      }
    }
  }

  Reaction React(const NetworkRequest& request) {
    const std::lock_guard lock(mutex_);
    requests_.push_back(request);
    return script_(request);
  }

  const TestCertificate& certificate_;
  const Script script_;
  mutable std::mutex mutex_;
  std::vector<NetworkRequest> requests_;
  std::atomic<int> connections_ = 0;
  Listener listener_;
  std::list<Peer> peers_;
  std::thread acceptor_{[this] { AcceptAll(); }};
};

inline std::string ReplyTo(const NetworkRequest& request, std::string_view payload,
                           network::ServerClientMessageHeader header = {}) {
  header.tokenid = request.header.tokenid;
  return WriteReplyFrame(header, payload);
}

}  // namespace vorn
