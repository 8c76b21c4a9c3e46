/*
 * Two threads serve one socket: the first opens the line and then cuts what it reads into frame
 * bodies, while the second, started once the line stands, writes the queued frames. They meet the
 * owner in a Line, whose mutex guards the state, the times and both queues, and whose one
 * condition variable wakes whoever waits for a change. The side that fails or leaves first calls
 * End, and the others see the ended state and return.
 */
#include "net/transport/network_connection.h"

#include <array>
#include <condition_variable>
#include <deque>
#include <limits>
#include <mutex>
#include <utility>

#include "foundation/time/device_clock.h"
#include "net/transport/frames.h"
#include "system/network/client_stream.h"

namespace vorn {

// What the connection's threads and its owner share.
class NetworkConnection::Line {
 public:
  void Run(const NetworkConfiguration& configuration) {
    std::jthread writer;
    EndOnFailure([&] {
      if (!Open(configuration)) return;
      writer = std::jthread([this] { EndOnFailure([this] { WriteFrames(); }); });
      ReadFrames();
    });
    // Must come before the writer's destructor, which joins: a writer waiting for frames wakes
    // only when the state has ended. After a failure this changes nothing, as the first reason
    // stands.
    End({});
  }

  // For good, and from any thread. The first reason counts.
  void End(std::string reason, CertificateFault fault = CertificateFault::None) {
    const std::lock_guard lock(mutex);
    if (info.state == NetworkState::NotConnected) return;
    info.state = NetworkState::NotConnected;
    info.certificateFault = fault;
    error = std::move(reason);
    stream_.Interrupt();
    changed.notify_all();
  }

  mutable std::mutex mutex;  // of all that is public
  std::condition_variable changed;
  ConnectionInfo info{.state = NetworkState::Connecting};
  bool hostIsFound = false;
  DateTime lastActivityTime = DeviceClock::Now();
  std::string error;
  std::deque<std::string> toSend;
  std::deque<std::string> received;

 private:
  // A peer that sends faster than the owner takes has to wait, instead of filling the memory.
  static constexpr size_t kMaxFramesWaiting = 8;

  bool HasEnded() const { return info.state == NetworkState::NotConnected; }

  // An exception that left a thread would terminate the process, so it becomes the reason for the
  // end. The work's locks are released before a catch clause runs, so End can take the mutex even
  // if NextBody threw under it.
  template <class Work>
  void EndOnFailure(Work work) {
    try {
      work();
    } catch (const TlsError& failure) {
      End(failure.what(), failure.certificateFault);
    } catch (const std::exception& failure) {
      End(failure.what());
    }
  }

  bool Open(const NetworkConfiguration& configuration) {
    // The cast below would wrap instead of failing: 70000 would become port 4464.
    if (configuration.port < 1 || configuration.port > std::numeric_limits<uint16_t>::max()) {
      throw std::out_of_range("There is no port " + std::to_string(configuration.port));
    }
    stream_.Connect(configuration.host, static_cast<uint16_t>(configuration.port));
    if (!Reach(NetworkState::Connecting)) return false;
    if (configuration.useSsl) stream_.StartTls(configuration.host, configuration.trustStore);
    return Reach(NetworkState::Connected);
  }

  // Never revives a line that its owner has ended meanwhile. The call with Connecting, made once
  // the socket is connected, leaves the state as it is but restarts the silence, so that the TLS
  // handshake gets the full connection time-out again.
  bool Reach(NetworkState state) {
    const std::lock_guard lock(mutex);
    if (HasEnded()) return false;
    hostIsFound = true;
    info.state = state;
    lastActivityTime = DeviceClock::Now();
    return true;
  }

  void ReadFrames() {
    FrameSplitter splitter;
    std::array<char, 16 << 10> block;
    while (const size_t count = stream_.Read(block.data(), block.size())) {
      splitter.Append({block.data(), count});
      std::unique_lock lock(mutex);
      lastActivityTime = info.lastReceiveTime = DeviceClock::Now();
      while (auto body = splitter.NextBody()) received.push_back(std::move(*body));
      // The limit holds back the next read, not the frames of this block: with 7 waiting and 5
      // more in the block there are 12, and the owner has to take 5 before reading goes on.
      changed.wait(lock, [this] { return HasEnded() || received.size() < kMaxFramesWaiting; });
      if (HasEnded()) return;
    }
  }

  void WriteFrames() {
    for (;;) {
      std::unique_lock lock(mutex);
      changed.wait(lock, [this] { return HasEnded() || !toSend.empty(); });
      if (HasEnded()) return;
      const std::string frame = std::move(toSend.front());
      toSend.pop_front();
      // A write may block for long, and the owner needs the mutex on each frame.
      lock.unlock();
      stream_.Write(frame);
    }
  }

  ClientStream stream_;
};

// The thread has its own copy of the configuration, since a redirect may change the owner's, and
// its own share of the line.
NetworkConnection::NetworkConnection(const NetworkConfiguration& configuration)
    : line_(std::make_shared<Line>()),
      thread_([line = line_, configuration] { line->Run(configuration); }) {}

NetworkConnection::~NetworkConnection() {
  line_->End({});
  std::unique_lock lock(line_->mutex);
  // Final once End has run, because Reach sets it only on a line that hasn't ended. A detached
  // thread finds that out when the look-up returns, and frees the line as its last holder.
  const bool endsSoon = line_->hostIsFound;  // nothing interrupts the look-up of a name
  lock.unlock();
  if (endsSoon) {
    thread_.join();
  } else {
    thread_.detach();
  }
}

ConnectionInfo NetworkConnection::Info() const {
  const std::lock_guard lock(line_->mutex);
  ConnectionInfo info = line_->info;
  if (!line_->received.empty()) info.state = NetworkState::Connected;
  return info;
}

DateTime NetworkConnection::LastActivityTime() const {
  const std::lock_guard lock(line_->mutex);
  return line_->lastActivityTime;
}

std::string NetworkConnection::ErrorMessage() const {
  const std::lock_guard lock(line_->mutex);
  return line_->error;
}

void NetworkConnection::Send(std::string frame) {
  const std::lock_guard lock(line_->mutex);
  line_->info.lastSendTime = DeviceClock::Now();
  line_->toSend.push_back(std::move(frame));
  // Reader and writer wait on the same variable, so waking just one could wake the wrong one.
  line_->changed.notify_all();
}

std::optional<std::string> NetworkConnection::PopReceivedMessage() {
  const std::lock_guard lock(line_->mutex);
  if (line_->received.empty()) return std::nullopt;
  std::string body = std::move(line_->received.front());
  line_->received.pop_front();
  line_->changed.notify_all();
  return body;
}

}  // namespace vorn
