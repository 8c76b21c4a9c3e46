// One operation of the game service on its way: its request, and what is to happen when it ends.
// OnlineState makes them; see "Writing a command" in net/README.md.
#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "foundation/collections/event.h"
#include "net/online_ports.h"
#include "records/net/envelope.h"
#include "system/routines/frame_routine.h"

namespace vorn {

class ModelContext;

using commands::ReqRepType;
using commands::VornServiceReq;
using commands::VornServiceResp;

// Fills the body of the request and applies the local effect.
using BuildRequest = std::function<void(VornServiceReq&)>;

// What belongs to the command itself, whoever sent it; all of it is optional. They run on a later
// frame, and never after the online state has ended.
struct CommandHandlers {
  // The reply is linked to the config. Its body may be missing.
  std::function<void(const VornServiceResp&)> onResponse;
  // There will be no reply: a remote call has lost its connection, or play is mocked.
  std::function<void()> onOffline;
  // In mocked play, after onOffline.
  std::function<void()> onMocked;
  // In mocked play this is handled as if the server had sent it, instead of the two above.
  std::function<VornServiceResp()> mockedReply;
  // The player hasn't asked for it, so he needn't hear that it was refused.
  bool isUnasked = false;
  // Holds the quick-load curtain until the command ends, in whichever way.
  bool curtain = false;
};

class VornServiceCommand {
 public:
  enum class Kind : uint8_t {
    Audit,       // reports what is done; waits for the next batch, and for a lost connection
    RemoteCall,  // asks something; goes out at once, or ends offline
  };

  VornServiceCommand(Kind kind, ReqRepType type, CommandHandlers handlers,
                     std::unique_ptr<CurtainLock> curtain = nullptr);

  bool IsRPC() const { return kind_ == Kind::RemoteCall; }
  bool IsUnasked() const { return handlers_.isUnasked; }
  const VornServiceReq& Req() const { return req_; }

  // Stamps the request, and puts the user's resources into it before and after `build`.
  void BuildReq(const ModelContext& context, const BuildRequest& build);

  // One of these ends it.
  void HandleResponse(std::optional<VornServiceResp> resp);  // none: refused, which is no error
  void HandleOffline();
  void HandleMocked(const ModelContext& context);

  // It will never end: lets go of the curtain and of its handlers, whoever keeps its result.
  void Abandon();

 private:
  friend class VornServiceResult;

  void End(std::optional<VornServiceResp> resp, bool offline);
  void Guarded(const std::function<void()>& handle) const;

  const Kind kind_;
  VornServiceReq req_;
  CommandHandlers handlers_;
  std::unique_ptr<CurtainLock> curtain_;

  bool finished_ = false;
  bool offline_ = false;
  std::optional<VornServiceResp> response_;
  Event<> ended_;
};

// How a command has ended, for whoever sent it; he may as well drop this. A command whose batch
// fails never ends: the incident restarts the application.
class VornServiceResult {
 public:
  explicit VornServiceResult(std::shared_ptr<VornServiceCommand> command)
      : command_(std::move(command)) {}

  bool Finished() const { return command_->finished_; }
  bool Offline() const { return command_->offline_; }
  const VornServiceResp* Response() const;  // null without one

  // co_await result.Wait();
  FrameRoutine Wait() const;

  // Calls one of the two after the command's own handlers, or at once if it has ended. The second
  // is for the end without a response: offline, mocked or refused.
  Subscription Then(std::function<void(const VornServiceResp&)> onResponse,
                    std::function<void()> otherwise = {}) const;

 private:
  std::shared_ptr<VornServiceCommand> command_;
};

}  // namespace vorn
