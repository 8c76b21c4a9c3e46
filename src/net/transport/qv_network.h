// The transport to the gateway. It keeps one connection alive, sends the calls one at a time and
// pairs each with its reply. After a time-out, a redirect or garbage it connects anew and sends the
// same call again, until the attempts are used up.
#pragma once

#include <cstddef>
#include <deque>
#include <memory>
#include <optional>
#include <string_view>

#include "net/transport/network.h"
#include "net/transport/network_configuration.h"
#include "system/routines/routine_scheduler.h"

namespace vorn {

class NetworkConnection;

class QVNetwork : public INetwork {
 public:
  // The configuration outlives it, and keeps a redirect for the next transport.
  QVNetwork(NetworkConfiguration& configuration, RoutineScheduler& scheduler);
  ~QVNetwork() override;

  void Connect() override;
  void Disconnect() override;
  void Pause() override { paused_ = true; }
  void Resume() override { paused_ = false; }
  void Send(NetworkCall call) override;
  bool FlushCallsBlocking(TimeSpan given) override;
  ConnectionInfo Info() const override;

  // It is not sent any more, and its listener hears nothing. Nobody needs it yet.
  void CancelCall(std::string_view tokenId);
  size_t NumberOfRequestsInQueue() const { return outbound_.size() + (inFlight_ ? 1 : 0); }

 private:
  struct CallInFlight {
    NetworkCall call;
    DateTime expiryTime;
    bool cancelled = false;
  };
  struct InboundMessage {
    std::optional<NetworkCall> call;  // none for what nobody asked for
    NetworkResponse message;
  };

  FrameRoutine ConnectionTask();
  bool IsIn(NetworkState state) const { return Info().state == state; }
  bool CloseIfTimedOut();
  void CloseForRetry(std::string_view why);
  void Close();

  bool Exchange();  // gives whether a message was delivered
  void KeepAlive();
  void SendNext();
  void ReceiveNext();
  void FollowRedirect(const network::ServerClientMessageHeader& header);
  bool ProcessInboundMessages();
  void Deliver(const InboundMessage& inbound);

  NetworkConfiguration& config_;
  bool paused_ = false;
  bool sentConnectedEvent_ = false;
  DateTime lastSendTime_ = kMinDateTime;
  ConnectionInfo lastInfo_;  // of the connection before

  std::deque<NetworkCall> outbound_;
  std::optional<CallInFlight> inFlight_;
  std::deque<InboundMessage> inbound_;

  std::unique_ptr<NetworkConnection> connection_;  // none between two attempts
  RoutineOwner routines_;
};

}  // namespace vorn
