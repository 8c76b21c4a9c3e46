// A player may show each of his battles to the alliance once, as a line of the chat that offers
// its replay.
#pragma once

#include <string_view>

#include "model/chat/chat_item.h"
#include "records/config/action.h"

namespace vorn {

class ChatsManager;

bool CanShareReplay(const UserProfile& user, const model::BattleResultTO& battle);
bool IsReplaySharedToChat(ChatsManager& chat, std::string_view battleId);

// Where it is shared. The raids' room is open only while they last.
ChatScope GetReplayScope(const UserProfile& user, const model::BattleResultTO& battle);
config::ShowReplayAction MakeShowReplayAction(const UserProfile& user,
                                              const model::BattleResultTO& battle);

}  // namespace vorn
