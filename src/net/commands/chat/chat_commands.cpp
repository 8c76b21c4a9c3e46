/*
 * Sends the user's chat lines, shares replays through them and fetches chat. Each line passes
 * through EnqueueLine, which queues the request, adds the line to the local channel and tracks it;
 * the entry points differ in how they find the channel, what action they attach and whether they
 * flush. Fetched chat goes to the notifications manager when the reply comes.
 */
#include "net/commands/chat/chat_commands.h"

#include <algorithm>

#include "foundation/text/letter_case.h"
#include "foundation/text/number_text.h"
#include "foundation/text/utf8.h"
#include "model/chat/chats_manager.h"
#include "model/chat/replay_sharing.h"
#include "model/context/analytics.h"
#include "model/notifications/notifications_manager.h"
#include "net/online_state.h"

namespace vorn {
namespace {

void EnqueueLine(OnlineState& online, const std::string& message, ChatChannel& channel,
                 const veskel::Box<config::BaseAction>& action) {
  online.Enqueue(ReqRepType::SendChat, [&](VornServiceReq& req) {
    commands::ReqSendChat& line = req.sendChat.Ensure();
    line.message = message;
    channel.PopulateSendReqScope(line);
    if (action) line.actions.push_back(action);
    channel.AddUserChat(online.User(), message, action);
  });
  TrackEvent(online.Context(), "chat.send",
             {{"ig_item_quantity", std::to_string(Utf16Length(message))},
              {"ig_item_group", std::string(Name(channel.Scope()))}});
}

}  // namespace

void SendChatCommand::CreateAndEnqueue(OnlineState& online, const std::string& message,
                                       ChatChannel& channel) {
  EnqueueLine(online, message, channel, nullptr);
  // Only this entry point flushes; SendChatMessage just queues its line.
  online.FlushASAP();
}

void SendChatCommand::SendChatMessage(OnlineState& online, const std::string& message,
                                      ChatScope scope,
                                      const veskel::Box<config::BaseAction>& action) {
  EnqueueLine(online, message, online.Context().Chat().GetScopeChannel(scope), action);
}

void SendChatCommand::SendAllianceRaidDamageToChat(OnlineState& online, std::string_view base,
                                                   float damagePercent) {
  // Clamped so that a damage of 104.2 is reported as 100 and a negative one as 0.
  const std::string damage = FormatGrouped(std::clamp(damagePercent, 0.0f, 100.0f), 2);
  SendChatMessage(online, damage + "% - " + ToUpper(base), ChatScope::AllianceEvent);
}

bool SendChatCommand::ShareReplay(OnlineState& online, const model::BattleResultTO& battle,
                                  ChatScope scope, const std::string& message) {
  // False means that nothing was sent. Otherwise an empty message becomes a single space, and the
  // shared replay is tracked twice, as chat.send and as replay.share.
  if (!CanShareReplay(online.User(), battle)) return false;
  SendChatMessage(online, message.empty() ? " " : message, scope,
                  MakeShowReplayAction(online.User(), battle));
  TrackEvent(online.Context(), "replay.share");
  return true;
}

VornServiceResult GetChatCommand::Request(OnlineState& online, const commands::ReqGetChat& page) {
  // It holds `online` by reference, which must therefore outlive the reply. A reply without
  // getChat adds nothing.
  const auto onResponse = [&online](const VornServiceResp& resp) {
    if (!resp.getChat) return;
    online.Context().Notifications().Add(resp.getChat->chatNotifications,
                                         NotificationPeriod::Historic);
  };
  return online.Execute(ReqRepType::GetChat, [&](VornServiceReq& req) { req.getChat = page; },
                        {.onResponse = onResponse});
}

}  // namespace vorn
