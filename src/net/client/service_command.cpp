#include "net/client/service_command.h"

#include <utility>

#include "config/game_data.h"
#include "foundation/logging/logger.h"
#include "model/context/model_context.h"
#include "model/profile/user_profile.h"
#include "records/record.h"

namespace vorn {

VornServiceCommand::VornServiceCommand(Kind kind, ReqRepType type, CommandHandlers handlers,
                                       std::unique_ptr<CurtainLock> curtain)
    : kind_(kind), handlers_(std::move(handlers)), curtain_(std::move(curtain)) {
  req_.type = type;
}

void VornServiceCommand::BuildReq(const ModelContext& context, const BuildRequest& build) {
  req_.timestamp = DateTimeToUnixMs(context.Now());
  if (context.user) req_.preResources = context.user->resources.List();
  build(req_);
  if (context.user) req_.postResources = context.user->resources.List();
}

void VornServiceCommand::HandleResponse(std::optional<VornServiceResp> resp) {
  End(std::move(resp), /*offline=*/false);
}

void VornServiceCommand::HandleOffline() {
  End(std::nullopt, /*offline=*/true);
}

void VornServiceCommand::HandleMocked(const ModelContext& context) {
  if (handlers_.mockedReply) {
    VornServiceResp resp = handlers_.mockedReply();
    resp.type = req_.type;
    resp.status = commands::RespStatus::OK;
    veskel::Link(resp, context.Data().Root());
    HandleResponse(std::move(resp));
    return;
  }
  const auto onMocked = std::move(handlers_.onMocked);
  HandleOffline();
  if (onMocked) Guarded(onMocked);
}

void VornServiceCommand::End(std::optional<VornServiceResp> resp, bool offline) {
  finished_ = true;
  offline_ = offline;
  response_ = std::move(resp);
  curtain_.reset();
  // What they hold ends here, however long somebody keeps the result.
  const CommandHandlers handlers = std::exchange(handlers_, {});
  Guarded([&] {
    if (response_ && handlers.onResponse) handlers.onResponse(*response_);
    if (offline && handlers.onOffline) handlers.onOffline();
  });
  Guarded([&] { ended_.Raise(); });
}

// Others of its batch or of its queue are still to be ended, and must not be sent again.
void VornServiceCommand::Guarded(const std::function<void()>& handle) const {
  try {
    handle();
  } catch (const std::exception& error) {
    Logger::ErrorCh(LogChannels::Comms, 9, "Failed to handle the end of", req_.type, error);
  }
}

void VornServiceCommand::Abandon() {
  curtain_.reset();
  handlers_ = {};
}

const VornServiceResp* VornServiceResult::Response() const {
  return command_->response_ ? &*command_->response_ : nullptr;
}

FrameRoutine VornServiceResult::Wait() const {
  return Until([result = *this] { return result.Finished(); });
}

Subscription VornServiceResult::Then(std::function<void(const VornServiceResp&)> onResponse,
                                     std::function<void()> otherwise) const {
  // Only the command raises its event, so it is there whenever this runs.
  auto tell = [&command = *command_, onResponse, otherwise] {
    if (command.response_ && onResponse) onResponse(*command.response_);
    if (!command.response_ && otherwise) otherwise();
  };
  if (!Finished()) return command_->ended_.Subscribe(std::move(tell));
  tell();
  return {};
}

}  // namespace vorn
