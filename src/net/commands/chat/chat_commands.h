// The player says something, or shows the alliance a battle. The line is in its channel at once.
#pragma once

#include <string>
#include <string_view>

#include "model/chat/chat_item.h"
#include "net/client/service_command.h"

namespace vorn {

class ChatChannel;
class OnlineState;

namespace SendChatCommand {
// What the player has typed; it goes out as soon as it can.
void CreateAndEnqueue(OnlineState& online, const std::string& message, ChatChannel& channel);

// These wait for the next batch.
void SendChatMessage(OnlineState& online, const std::string& message, ChatScope scope,
                     const veskel::Box<config::BaseAction>& action = nullptr);
// "9.55% - THE DROWNED HARBOUR", in the event's channel.
void SendAllianceRaidDamageToChat(OnlineState& online, std::string_view base, float damagePercent);
// False, and nothing is sent, when it can't be shared; see model/chat/replay_sharing.h.
bool ShareReplay(OnlineState& online, const model::BattleResultTO& battle, ChatScope scope,
                 const std::string& message);
}  // namespace SendChatCommand

namespace GetChatCommand {
// A page of a channel's history, which goes into the channel.
VornServiceResult Request(OnlineState& online, const commands::ReqGetChat& page);
}  // namespace GetChatCommand

}  // namespace vorn
