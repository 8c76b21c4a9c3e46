/*
 * A routine opens one connection after another and, on each frame that isn't paused, checks the
 * time-outs and exchanges messages. A call moves from outbound_ to inFlight_ and, with its reply,
 * to inbound_, from where it is delivered; if the connection is lost before the reply, it goes
 * back to the front of outbound_. Closing empties connection_, and Info then answers from
 * lastInfo_, so a step that may close has to be followed by a check of the state before
 * connection_ is used again. FlushCallsBlocking drives the same sending and receiving without the
 * routine, and leaves the delivery to it.
 */
#include "net/transport/qv_network.h"

#include <fmt/format.h>

#include <algorithm>
#include <atomic>
#include <thread>
#include <utility>

#include "foundation/logging/logger.h"
#include "foundation/time/device_clock.h"
#include "net/transport/frames.h"
#include "net/transport/network_connection.h"

namespace vorn {
namespace {

using network::GatewayStatus;

constexpr int32_t kTransportError = 9;
constexpr int32_t kTlsPort = 443;

// The counter keeps ids apart that are made in the same millisecond: the third one, at 5000 ms, is
// "unknown-3-5000".
std::string MakeTokenId() {
  static std::atomic<int32_t> calls = 0;
  return fmt::format("unknown-{}-{}", ++calls, DateTimeToUnixMs(DeviceClock::Now()));
}

}  // namespace

QVNetwork::QVNetwork(NetworkConfiguration& configuration, RoutineScheduler& scheduler)
    : config_(configuration), routines_(scheduler) {}

// Defined here because the unique_ptr needs the complete NetworkConnection to delete it.
QVNetwork::~QVNetwork() = default;

ConnectionInfo QVNetwork::Info() const {
  return connection_ ? connection_->Info() : lastInfo_;
}

// ---- The connection ----

void QVNetwork::Connect() {
  // Cleared even if a connection stands or is on its way, so that whoever asks for one hears
  // `connected` on a later exchange. Between two attempts the waiting routine is replaced, which
  // starts the count of attempts afresh.
  sentConnectedEvent_ = false;
  if (!IsIn(NetworkState::NotConnected)) return;
  routines_.StopAll();
  routines_.Start(ConnectionTask());
}

void QVNetwork::Disconnect() {
  routines_.StopAll();
  Close();
  outbound_.clear();
  inFlight_.reset();
  inbound_.clear();
  lastSendTime_ = kMinDateTime;
  lastInfo_.certificateFault = CertificateFault::None;
  // Comes last, so that what a listener starts or sends in answer isn't wiped by the lines above.
  disconnected.Raise();
}

FrameRoutine QVNetwork::ConnectionTask() {
  // Only a message shows that a connection is of any use, so only that renews the attempts.
  DateTime lostTime = kMinDateTime;
  const auto mayReturn = [&] {
    return sentConnectedEvent_ && DeviceClock::Now() - lostTime < config_.longestGap;
  };
  // A retryCount of 3 allows four attempts, 0 to 3, and a negative one still allows one. If
  // `connected` has been raised, attempts go on beyond that until longestGap has passed since the
  // loss.
  for (int32_t retries = 0; retries <= std::max(config_.retryCount, 0) || mayReturn(); ++retries) {
    lastSendTime_ = DeviceClock::Now();
    connection_ = std::make_unique<NetworkConnection>(config_);
    co_await NextFrame();
    while (!IsIn(NetworkState::NotConnected)) {
      // The order matters: a time-out empties connection_, the state is then NotConnected, and
      // Exchange, which uses the connection, isn't reached.
      if (!paused_ && !CloseIfTimedOut() && IsIn(NetworkState::Connected) && Exchange())
        retries = 0;
      co_await NextFrame();
    }
    // Still there only if the connection ended by itself; the other ways out have closed it and
    // logged their own reason.
    if (connection_) CloseForRetry("Disconnected: " + connection_->ErrorMessage());
    // Later failures keep this time, so the gap is measured from the loss and not from the last
    // attempt.
    if (retries == 0) lostTime = DeviceClock::Now();
    const std::chrono::duration<float> wait = config_.retryWaitTime;
    if (retries > 0) co_await RealSeconds(wait.count());
    while (paused_) co_await NextFrame();
  }
  // Raised before the fault is cleared, so that a listener can still read in Info why the attempts
  // failed. Calls in outbound_ stay there and go out after the next Connect.
  disconnected.Raise();
  lastInfo_.certificateFault = CertificateFault::None;
}

void QVNetwork::Close() {
  if (!connection_) return;
  lastInfo_ = connection_->Info();
  // The snapshot may still say Connected, namely when received frames were left in the connection.
  // Those are lost with it.
  lastInfo_.state = NetworkState::NotConnected;
  connection_.reset();
}

bool QVNetwork::CloseIfTimedOut() {
  // In this order: the connection's threads read the same clock meanwhile.
  const DateTime lastActivity = connection_->LastActivityTime();
  const DateTime now = DeviceClock::Now();
  // Negative if the clock was set back: by 600 ms it exceeds a tolerance of 500 and restarts the
  // connection, by 400 it doesn't. For a waiting call, a line quiet for 60 s whose request is 3 s
  // old counts as 3 s.
  const TimeSpan silence = now - lastActivity;
  const int64_t ms = silence.count();
  if (-silence > config_.timeTravelTolerance) {
    CloseForRetry(fmt::format("!!! Time gone backward! {}ms. Restarting to avoid confusion.", ms));
  } else if (IsIn(NetworkState::Connecting) && silence > config_.connectionTimeout) {
    CloseForRetry(fmt::format("!!! Waited too long ({}ms) for connection to be established.", ms));
  } else if (inFlight_ && (inFlight_->expiryTime < now ||
                           // The silence before it doesn't count, such as that of a pause.
                           std::min(silence, now - lastSendTime_) > config_.responseTimeout)) {
    CloseForRetry(fmt::format("!!! Waited too long ({}ms) for response.", ms));
  }
  return !connection_;
}

void QVNetwork::CloseForRetry(std::string_view why) {
  Logger::InfoCh(LogChannels::Network, why);
  Close();
  // The next connection sends it again at once. The server recognises a batch that it has had.
  if (inFlight_ && !inFlight_->cancelled) outbound_.push_front(std::move(inFlight_->call));
  inFlight_.reset();
}

// ---- Calls ----

void QVNetwork::Send(NetworkCall call) {
  if (call.header.tokenid.empty()) call.header.tokenid = MakeTokenId();
  outbound_.push_back(std::move(call));
}

void QVNetwork::CancelCall(std::string_view tokenId) {
  const auto isIt = [&](const NetworkCall& call) { return call.header.tokenid == tokenId; };
  std::erase_if(outbound_, isIt);
  std::erase_if(inbound_,
                [&](const InboundMessage& each) { return each.call && isIt(*each.call); });
  if (inFlight_ && isIt(inFlight_->call)) {
    // The call keeps its place until the reply comes or the connection closes. If it were removed
    // now, the next request would go out too early and the late reply would pass for a push
    // message.
    inFlight_->cancelled = true;
    inFlight_->call.onResponse = nullptr;
  }
}

bool QVNetwork::FlushCallsBlocking(TimeSpan given) {
  // Not by the device's clock, which may stand still or be set meanwhile.
  const auto deadline = std::chrono::steady_clock::now() + given;
  while (!IsIn(NetworkState::NotConnected) && std::chrono::steady_clock::now() < deadline) {
    if (IsIn(NetworkState::Connected)) {
      SendNext();
      ReceiveNext();
    }
    // Answered means received: the replies wait in inbound_ for the next Exchange. With no
    // connection the loop isn't entered, so even an empty queue gives false.
    if (NumberOfRequestsInQueue() == 0) return true;
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
  return false;
}

bool QVNetwork::Exchange() {
  if (!std::exchange(sentConnectedEvent_, true)) connected.Raise();
  if (!IsIn(NetworkState::Connected)) return false;  // the listener may have ended it
  KeepAlive();
  ReceiveNext();  // first: an answer then never comes in the frame of its request, however quick
  const bool received = ProcessInboundMessages();
  // A redirect, a bad reply or a listener may have closed the connection, and SendNext uses it
  // unchecked.
  if (IsIn(NetworkState::Connected)) SendNext();
  return received;
}

void QVNetwork::KeepAlive() {
  if (config_.keepAliveTimer <= TimeSpan::zero() || NumberOfRequestsInQueue() > 0 ||
      DeviceClock::Now() - lastSendTime_ <= config_.keepAliveTimer) {
    return;
  }
  NetworkCall ping;
  // It travels like any other call, so a missing answer runs into the response time-out and
  // reveals a dead line. The answer is matched by its token and, without a listener, dropped.
  ping.header.service = ping.header.tokenid = "ping";
  Send(std::move(ping));
}

void QVNetwork::SendNext() {
  if (inFlight_ || outbound_.empty()) return;
  NetworkCall call = std::move(outbound_.front());
  outbound_.pop_front();
  call.header.supportsCompression = config_.useCompression;
  connection_->Send(WriteRequestFrame(call.header, call.payload));

  lastSendTime_ = DeviceClock::Now();
  // Counted anew for each sending, so a call that is sent again gets its full time.
  const TimeSpan timeout = call.timeout > TimeSpan::zero() ? call.timeout : config_.responseTimeout;
  inFlight_ = CallInFlight{std::move(call), lastSendTime_ + timeout};
}

// One frame at most, so that a flood of them doesn't hold up the game.
void QVNetwork::ReceiveNext() {
  const std::optional<std::string> body = connection_->PopReceivedMessage();
  if (!body) return;
  InboundMessage inbound;
  try {
    inbound.message = ReadReplyFrame(*body);
  } catch (const FrameError& error) {
    return CloseForRetry(fmt::format("!!! A reply can't be decoded: {}", error.what()));
  }

  const network::ServerClientMessageHeader& header = inbound.message.header;
  // This and the next status are handled before the pairing, while inFlight_ still holds the call,
  // so that closing can queue it again. No listener sees them.
  if (header.status == GatewayStatus::GW_REDIRECT) return FollowRedirect(header);
  if (header.status == GatewayStatus::GW_WAIT_AND_RETRY) {
    return CloseForRetry("--- GatewayStatus.GW_WAIT_AND_RETRY, closing connection temporially");
  }
  if (inFlight_ && inFlight_->call.header.tokenid == header.tokenid) {
    inbound.call = std::move(inFlight_->call);
    inFlight_.reset();
  }
  inbound_.push_back(std::move(inbound));
}

void QVNetwork::FollowRedirect(const network::ServerClientMessageHeader& header) {
  // An empty host or a port of 0 keeps the present value. Port 443 turns TLS on, while another
  // port leaves useSsl as it was. The next attempt copies the changed configuration.
  if (!header.redirectHost.empty()) config_.host = header.redirectHost;
  if (header.redirectPort != 0) config_.port = header.redirectPort;
  if (config_.port == kTlsPort) config_.useSsl = true;
  CloseForRetry(fmt::format("--- GatewayStatus.GW_REDIRECT, updating host to: {}:{}",
                            header.redirectHost, header.redirectPort));
}

bool QVNetwork::ProcessInboundMessages() {
  const bool any = !inbound_.empty();
  while (!inbound_.empty()) {
    // Taken out first: its listener may disconnect.
    const InboundMessage inbound = std::move(inbound_.front());
    inbound_.pop_front();
    try {
      Deliver(inbound);
    } catch (const std::exception& error) {  // it would end the connection's routine for good
      Logger::ErrorCh(LogChannels::Network, kTransportError, "Failed to handle the reply",
                      inbound.message.header.tokenid, error);
    }
  }
  return any;
}

void QVNetwork::Deliver(const InboundMessage& inbound) {
  if (inbound.call) {
    // A call without a listener, such as a ping or a cancelled one, ends here silently; only a
    // message that answers no call and finds no subscriber is logged as an error.
    if (inbound.call->onResponse) inbound.call->onResponse(inbound.message);
  } else if (pushMessageReceived.HasSubscribers()) {
    pushMessageReceived.Raise(inbound.message);
  } else {
    Logger::ErrorCh(LogChannels::Network, kTransportError,
                    "Could not find message with token id: " + inbound.message.header.tokenid +
                        ". No server push message handlers registered.");
  }
}

}  // namespace vorn
