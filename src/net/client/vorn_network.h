// The client of the game service. It keeps the connection and the login, sends the queued commands
// one batch at a time, hands each its reply, and turns failures into incidents.
#pragma once

#include <cstdint>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string_view>
#include <vector>

#include "net/client/authenticator.h"
#include "net/client/circuit_breaker.h"
#include "net/client/command_queue.h"
#include "net/client/sending_pace.h"
#include "net/client/unsent_steps.h"
#include "net/client/user_service.h"
#include "net/transport/network.h"
#include "system/routines/frame_routine.h"

namespace vorn {

class OnlineState;

enum class VornNetworkStatus : uint8_t {
  Disconnected,
  Connecting,
  Authenticating,
  Queueing,  // online, and free to send
  Sending,   // a batch is under way
  Shutdown,  // there is no transport
};
std::string_view Name(VornNetworkStatus status);

class VornNetwork {
 public:
  explicit VornNetwork(OnlineState& online);
  ~VornNetwork();

  VornNetworkStatus Status() const { return status_; }
  bool IsOnline() const;
  const CommandQueue& Queue() const { return queue_; }
  bool HasToSend() const;  // what the servers can't stand just now doesn't count
  TimeSpan TimeSinceLastResponse() const;
  ConnectionInfo Info() const;
  void AddLogFields(nlohmann::ordered_json& fields) const;

  // Starts to connect; in mocked play it does nothing.
  void GoOnline();
  // Logs in on this connection, and from now on whenever a lost one has been made anew.
  void Auth();

  // An audit command is queued and then built.
  void Enqueue(const CommandQueue::Command& command, const BuildRequest& build);
  // A remote call is built and then queued; it starts a client that is shut down.
  void Execute(const CommandQueue::Command& command, const BuildRequest& build);
  // What earlier sessions have left unsent. It has to arrive before this one logs in.
  FrameRoutine SendUnsent();

  // Past the queue. The listener is called from the routine, and so ends with it. It gets null
  // without a transport; a lost connection is an incident, and then there is no end.
  FrameRoutine SendToUserService(userservice::BaseReq request, UserServiceListener listener);

  // What is queued doesn't wait for the flush interval, unless a reply comes first.
  void FlushASAP() { nextFlushTime_ = kMinDateTime; }

  // Once a frame, outside of the routines. In mocked play it ends the queued commands.
  void Update();

  // The application goes to the background: sends one batch, which may block for up to 5 s.
  void Pause();
  void Resume();
  void StopForDestroy();

 private:
  void Create();
  void Dispose();

  FrameRoutine ConnectTask();
  void TryConnect();
  void OnNetworkConnected();
  void OnNetworkDisconnected();
  void OnPushMessageReceived(const NetworkResponse& message);

  SendingPace Pace() const;
  bool ShouldFlush() const;
  void Flush();
  bool EndHeldBack();
  void HandleBatchReply(commands::BatchResp* reply, const CommandQueue::Batch& batch);
  void Confirm(const CommandQueue::Batch& batch, int32_t id,
               std::optional<VornServiceResp> response);
  void HandOver(VornServiceCommand& command, std::optional<VornServiceResp> response);
  void MarkNextFlushTimes();

  OnlineState& online_;
  VornNetworkStatus status_ = VornNetworkStatus::Shutdown;
  Authenticator authenticator_;
  bool authOnConnect_ = false;
  CommandQueue queue_;
  CircuitBreaker breaker_;
  UnsentSteps unsent_;

  // By the device's clock.
  DateTime nextFlushTime_ = kMinDateTime;
  DateTime nextConnectTime_ = kMinDateTime;
  DateTime lastResponseTime_ = kMinDateTime;

  std::unique_ptr<INetwork> network_;
  std::vector<Subscription> listening_;
  // A reply's handler may end the transport that is calling it, so that lives to the next Update.
  std::vector<std::unique_ptr<INetwork>> disposed_;
  RoutineHandle connectTask_;
};

}  // namespace vorn
