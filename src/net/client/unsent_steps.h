// The steps that the game service has neither taken nor refused. When a session ends, the game is
// paused or the server falls silent, they are kept in memory and in a file among the player's. The
// next session sends them before its login, so no restart and no end of the program loses any.
//
// Each batch goes out just as it was, by the ticket of the session that made it. So the server
// recognises one that it has had, takes the others for the account that they belong to, and refuses
// them if that has been on another device since.
#pragma once

#include <cstddef>
#include <deque>
#include <optional>
#include <string>

#include "foundation/time/date_time.h"
#include "net/client/command_queue.h"
#include "net/transport/network.h"
#include "system/files/folder.h"

namespace vorn {

class Authenticator;
class OnlineState;

class UnsentSteps {
 public:
  // For the server that is selected now. All of them outlive it.
  UnsentSteps(OnlineState& online, const CommandQueue& queue, const Authenticator& authenticator);

  // ---- This session's ----
  void BatchLeaves(const NetworkCall& call, CommandQueue::Batch batch);
  // Gives whether it was taken or refused. Else the server hasn't looked at it, and still may.
  bool BatchReturns(commands::RespStatus status);
  // Every frame. After 5 s without an answer they are kept, and from then on up to date.
  void Update();
  void Keep();

  // ---- Those that earlier sessions have kept ----
  // Ends when they are taken or refused, or the connection is lost. A failure is an incident.
  FrameRoutine Send(INetwork& network);

 private:
  using Calls = std::deque<NetworkCall>;  // without their listeners
  struct BatchUnderWay {
    NetworkCall call;
    CommandQueue::Batch batch;
    DateTime sendTime;
  };

  size_t Count() const;
  Calls MakeCalls() const;
  Calls& Kept();
  Calls Read();
  void Store(Calls calls);
  void Forget();
  void Receive(const NetworkResponse& response, std::optional<commands::RespStatus>& answer);
  bool FailsForGood();

  OnlineState& online_;
  const CommandQueue& queue_;
  const Authenticator& authenticator_;
  const std::string server_;
  Folder folder_;
  std::optional<BatchUnderWay> underWay_;
  size_t keptCount_ = 0;  // of this session's steps
};

}  // namespace vorn
