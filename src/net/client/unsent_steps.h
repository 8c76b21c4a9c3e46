// The steps that the game service has neither taken nor refused. When a session ends, the game is
// paused or the server falls silent, they are kept in memory and in a file among the player's. The
// next session sends them before its login, so no restart and no end of the program loses any.
//
// Each batch goes out just as it was, by the ticket of the session that made it. So the server
// recognises one that it has had, takes the others for the account that they belong to, and refuses
// them if that has been on another device since. What is lost by that he is told at home.
//
// An outage loses nothing. But a batch on which the servers fail, or cut the line, is left out once
// they have answered something else by the same ticket meanwhile: it would lock the player out.
// So would a ticket over which they cut the line, while they answer a ping, which needs none.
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
class Errands;
class OnlineState;

class UnsentSteps {
 public:
  // For the server that is selected now. All of them outlive it.
  UnsentSteps(OnlineState& online, const CommandQueue& queue, const Authenticator& authenticator,
              Errands& errands);

  // ---- This session's ----
  void BatchLeaves(const NetworkCall& call, CommandQueue::Batch batch);
  // Gives whether it was taken or refused. Else the server hasn't looked at it, and still may.
  bool BatchReturns(commands::RespStatus status);
  // Every frame. After 5 s without an answer they are kept, and from then on up to date.
  void Update();
  void Keep();

  // ---- Those that earlier sessions have kept ----
  // Each goes over a connection of its own, while the session's waits. An outage ends that one.
  FrameRoutine Send(INetwork& network);

 private:
  using Calls = std::deque<NetworkCall>;  // without their listeners
  struct Answer {
    bool hadLine = false;  // and was not told to wait there
    std::optional<NetworkResponse> response;
    std::optional<commands::BatchResp> reply;  // in that response

    bool IsVerdict() const;     // the servers have looked at the call; else they still may
    bool MayBeForCall() const;  // that there is none: it needn't be an outage
  };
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
  void StoreAllButFirst();
  FrameRoutine Ask(NetworkCall call, Answer& answer);
  void Take(const commands::BatchResp& reply);
  void Lose(const NetworkCall& call);
  void LoseAll();

  OnlineState& online_;
  const CommandQueue& queue_;
  const Authenticator& authenticator_;
  Errands& errands_;
  const std::string server_;
  Folder folder_;
  std::optional<BatchUnderWay> underWay_;
  size_t keptCount_ = 0;  // of this session's steps
  // The line breaks over whatever goes by the kept ones' ticket. If the servers answer to the new
  // one, that is to blame.
  bool doubtsTicket_ = false;
};

}  // namespace vorn
