// The steps that the game service has neither taken nor refused. When a session ends, the game is
// paused or the server falls silent, they are kept in memory and in a file among the player's. The
// next session sends them before its login, so no restart and no end of the program loses any.
//
// Each batch goes out just as it was, by the ticket of the session that made it. So the server
// recognises one that it has had, takes the others for the account that they belong to, and refuses
// them if that has been on another device since. Some servers don't even answer to an old ticket:
// then the login goes first, and they follow by the new one. Only a state that the servers can't
// stand just now is put last, for what is behind it may be lost with it.
//
// An outage loses nothing. But a batch on which the servers fail, while they answer others, is
// given up: it would lock the player out. This is the one place where steps are lost, and what is
// lost here he is told at home.
#pragma once

#include <cstddef>
#include <cstdint>
#include <deque>
#include <optional>
#include <string>

#include "net/client/command_queue.h"
#include "net/transport/network.h"
#include "system/files/folder.h"

namespace vorn {

class Authenticator;
class CircuitBreaker;
class OnlineState;
struct AuthTicket;
enum class ServerFailure : uint8_t;

class UnsentSteps {
 public:
  // For the server that is selected now. All of them outlive it.
  UnsentSteps(OnlineState& online, const CommandQueue& queue, const Authenticator& authenticator,
              CircuitBreaker& breaker);

  // ---- This session's ----
  void BatchLeaves(const NetworkCall& call, CommandQueue::Batch batch);
  // It was answered. One that was turned away doesn't return: the next session asks once more.
  void BatchReturns();
  // Every frame. After 5 s without an answer they are kept, and from then on up to date.
  void Update();
  void Keep();

  // ---- Those that earlier sessions have kept ----
  // Before the login, and after it what is left. Each goes over a connection of its own, while the
  // session's waits. An outage ends that one.
  FrameRoutine Send(INetwork& network);

 private:
  using Calls = std::deque<NetworkCall>;  // without their listeners
  struct Answer {
    std::optional<commands::BatchResp> verdict;  // of the game service; none: a failure
    network::ServerClientMessageHeader gateway;  // what that has said itself, if anything
    bool hadLine = false;
  };
  struct BatchUnderWay {
    NetworkCall call;
    CommandQueue::Batch batch;
    double sendTime;         // [seconds] of the frame clock, which leaves out a pause
    bool hasFailed = false;  // and is noted as such
  };

  bool IsLineSilent() const;
  void NoteFailure(ServerFailure failure);
  size_t Count() const;
  Calls MakeCalls() const;
  Calls& Kept();
  Calls Read();
  void Store(Calls calls);
  void StoreAllButFirst();
  void GoBy(const AuthTicket& ticket);
  FrameRoutine AskUntil(double end, Answer& answer, Answer& poll);
  FrameRoutine Ask(NetworkCall call, double patienceSeconds, Answer& answer);
  void Take(const commands::BatchResp& reply);
  void Lose(const VornServiceReq& step, const VornServiceResp& refusal);
  void LoseFirst(commands::RespStatus why);
  void LoseAll(commands::RespStatus why);

  OnlineState& online_;
  const CommandQueue& queue_;
  const Authenticator& authenticator_;
  CircuitBreaker& breaker_;
  const std::string server_;
  Folder folder_;
  std::optional<BatchUnderWay> underWay_;
  size_t keptCount_ = 0;     // of this session's steps
  bool isAnswered_ = false;  // until then this session has none, and what is kept is the last one's
  bool isDoubtful_ = false;  // what is kept: the servers have answered with an error
};

}  // namespace vorn
