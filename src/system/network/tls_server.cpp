#include "system/network/tls_server.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <openssl/ssl.h>
#include <signal.h>
#include <sys/socket.h>

#include <algorithm>
#include <chrono>
#include <utility>

#include "foundation/logging/logger.h"

namespace vorn {
namespace {

constexpr size_t kMaxPeers = 200;  // each costs a thread
constexpr time_t kMaxSilenceSeconds = 15;

void LimitSilence(int socket, time_t seconds) {  // 0: there is no limit
  const timeval limit{.tv_sec = seconds, .tv_usec = 0};
  ::setsockopt(socket, SOL_SOCKET, SO_RCVTIMEO, &limit, sizeof limit);
}

// For this thread and those that it starts: a write to a peer that has left just fails.
void BlockBrokenPipeSignal() {
  sigset_t pipe;
  sigemptyset(&pipe);
  sigaddset(&pipe, SIGPIPE);
  pthread_sigmask(SIG_BLOCK, &pipe, nullptr);
}

}  // namespace

std::string ServerStream::Read() {
  char block[16384];
  const int count = SSL_read(&ssl_, block, sizeof block);
  return std::string(block, static_cast<size_t>(std::max(count, 0)));
}

void ServerStream::Write(std::string_view bytes) {
  size_t written = 0;
  SSL_write_ex(&ssl_, bytes.data(), bytes.size(), &written);
}

void ServerStream::WaitForever() {
  LimitSilence(SSL_get_fd(&ssl_), 0);
}

TlsServer::TlsServer(Certificate certificate, uint16_t port, Serve serve)
    : certificate_(std::move(certificate)),
      serve_(std::move(serve)),
      listener_(port),
      acceptor_([this] { AcceptAll(); }) {}

TlsServer::~TlsServer() {
  ::shutdown(listener_.Get(), SHUT_RDWR);
  acceptor_.join();
  CutConnections();
}

void TlsServer::CutConnections() {
  const std::lock_guard lock(peersMutex_);
  for (const Peer& peer : peers_) ::shutdown(peer.socket.Get(), SHUT_RDWR);
}

void TlsServer::AcceptAll() {
  BlockBrokenPipeSignal();
  while (FileDescriptor socket = listener_.Accept()) {
    ++connections_;
    const std::lock_guard lock(peersMutex_);
    peers_.remove_if([](const Peer& peer) { return peer.done.load(); });
    if (refusing_ || peers_.size() >= kMaxPeers) continue;
    Peer& peer = peers_.emplace_back();
    peer.socket = std::move(socket);
    try {
      peer.thread = std::jthread([this, &peer] { Talk(peer); });
    } catch (const std::system_error& error) {
      Logger::WarnCh(LogChannels::Network, "A connection is refused:", error);
      peers_.pop_back();
    }
  }
}

void TlsServer::Talk(Peer& peer) {
  const int socket = peer.socket.Get();
  const int on = 1;
  ::setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
  LimitSilence(socket, kMaxSilenceSeconds);
  try {
    if (const auto ssl = certificate_.Accept(socket)) {
      ServerStream stream(*ssl);
      serve_(stream);
    }
  } catch (const std::exception& error) {
    Logger::WarnCh(LogChannels::Network, "A connection is ended:", error);
  }
  // Not closed before the peer has stopped sending, or what it hasn't read yet would be lost.
  ::shutdown(socket, SHUT_WR);
  LimitSilence(socket, kMaxSilenceSeconds);
  const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(kMaxSilenceSeconds);
  for (char rest[4096]; std::chrono::steady_clock::now() < deadline;) {
    if (::read(socket, rest, sizeof rest) <= 0) break;
  }
  peer.done = true;
}

}  // namespace vorn
