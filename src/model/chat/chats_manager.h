// All that was said in this session: a channel for each scope, and one for each partner in private.
// Channels are made when they are first needed and stay where they are; nothing is kept on the
// device, since every sync brings the history.
#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/collections/event.h"
#include "model/chat/chat_channel.h"
#include "model/chat/whisper_channel.h"

namespace vorn {

class ChatsManager {
 public:
  explicit ChatsManager(ModelContext& context) : context_(context) {}

  // ---- The channels. Get makes one that is missing; Find gives null ----
  ChatChannel& GetScopeChannel(ChatScope scope);
  ChatChannel* FindScopeChannel(ChatScope scope);
  WhisperChannel& GetWhisperChannel(const std::string& clide, const std::string& name = {});
  WhisperChannel* FindWhisperChannel(std::string_view clide);
  Event<ChatChannel&, ChatItem&> added;

  ChatScope GetMyGlobalScope() const;  // that of the user's faction
  // The newest line of that channel, which the server is told with every batch; empty for none.
  std::string LastGlobalChatId();

  bool IsAllowedInLordChat() const;
  // False for an alliance's channels without one, and for the lords' channel and the requests to
  // join unless the user is allowed there.
  bool MaySee(ChatScope scope) const;

  // The one that the chat shows. At first it is the alliance's, or without one the faction's.
  ChatChannel& ActiveChannel();
  void SetActiveChannel(ChatChannel& channel);  // which is read then
  Event<ChatChannel&> activeChannelChanged;

  // ---- What the lobby lists ----
  std::vector<ChatChannel*> GetRoomChannels();
  // With one for each member of the alliance. The latest talk first, then who was online last.
  std::vector<WhisperChannel*> FindAllWhisperChannels();

  // ---- Unread lines; cheap enough for every frame ----
  bool notificationsEnabled = true;  // without, both are 0
  int32_t TotalUnreadCount();
  int32_t TotalNonGlobalUnreadCount();  // without the channels of the factions and the world

  // ---- What the game itself says in the alliance's channel ----
  void AddToAllianceChat(const std::string& message, DateTime time, bool read,
                         const std::string& sender = {},
                         const config::PersonalFlag* senderAvatar = nullptr);
  void InsertAllianceMotDIfRequired();  // the message of the day, if it is a new one

  // ---- Clearing. If the active channel is among them, the faction's takes its place ----
  void ClearScopeChannel(ChatScope scope);
  void ClearAllianceChats();  // also those of its contests
  void ClearAllianceWarChat() { ClearScopeChannel(ChatScope::KingdomLeague); }

 private:
  void RegisterChannel(ChatChannel& channel);
  int32_t CountUnread(bool withGlobal) const;

  ModelContext& context_;
  std::map<ChatScope, ChatChannel> scopeChannels_;
  std::deque<WhisperChannel> whisperChannels_;
  std::vector<Subscription> subscriptions_;
  ChatChannel* activeChannel_ = nullptr;
  std::optional<int32_t> totalUnreadCount_;  // summed when first asked for
  std::optional<int32_t> totalNonGlobalUnreadCount_;
};

}  // namespace vorn
