// All that was said in this session: a channel for each scope, and one for each partner in private.
// Channels are made when they are first needed and stay where they are. The device keeps only up to
// where each has been read, since every sync brings the history.
#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "config/settings/setting.h"
#include "foundation/collections/event.h"
#include "model/chat/chat_channel.h"
#include "model/chat/whisper_channel.h"

namespace vorn {

class ContestStageBase;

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

  // Said to those whom he met in the last contest, and not to whom he meets in this one.
  bool IsOfAnotherContest(const model::ChatTO& line) const;

  // The one that the chat shows. At first it is the alliance's, or without one the faction's.
  ChatChannel& ActiveChannel();
  void SetActiveChannel(ChatChannel& channel);  // which is read then
  Event<ChatChannel&> activeChannelChanged;
  // The faction's takes its place once nobody hears the user there any more: a contest is over, or
  // he is no lord.
  void LeaveClosedChannel();

  // ---- What the lobby lists ----
  std::vector<ChatChannel*> GetRoomChannels();
  // With one for each member of the alliance. The latest talk first, then who was online last.
  std::vector<WhisperChannel*> FindAllWhisperChannels();

  // ---- Unread lines, in what the lobby lists; cheap enough for every frame ----
  bool notificationsEnabled = true;  // without, both are 0
  int32_t TotalUnreadCount() const;
  int32_t TotalNonGlobalUnreadCount() const;   // without the channel of the faction
  int32_t CountUnread(bool withGlobal) const;  // also while he wants no notices

  // ---- What the device remembers of earlier sessions ----
  // To be called once the user is known. In his first session here, or without this, the past
  // counts as read.
  void RememberIn(ScopedPrefs device);
  // For the channels, by their keys. None: the device doesn't know.
  std::optional<int64_t> ReadUntil(const std::string& channel) const;
  void SetReadUntil(const std::string& channel, int64_t time);

  // ---- What the game itself says in the alliance's channel ----
  // With `isOld` it has been said before, and is unread only if he hasn't looked since.
  void AddToAllianceChat(const std::string& message, DateTime time, bool isOld,
                         const std::string& sender = {},
                         const config::PersonalFlag* senderAvatar = nullptr);
  void InsertAllianceMotDIfRequired();  // the message of the day, if it is a new one

  // ---- Clearing. If the active channel is among them, the faction's takes its place ----
  void ClearScopeChannel(ChatScope scope);
  void ClearAllianceChats();  // also those of its contests
  void ClearAllianceWarChat() { ClearScopeChannel(ChatScope::KingdomLeague); }

 private:
  void RegisterChannel(ChatChannel& channel);
  bool IsRoom(ChatScope scope) const;  // whether the lobby lists it
  const ContestStageBase* FindContest(ChatScope scope) const;
  std::string MemoryKey(const std::string& channel) const;

  ModelContext& context_;
  std::map<ChatScope, ChatChannel> scopeChannels_;
  std::deque<WhisperChannel> whisperChannels_;
  std::vector<Subscription> subscriptions_;
  ChatChannel* activeChannel_ = nullptr;
  std::optional<ScopedPrefs> device_;
  int64_t rememberedSince_ = 0;  // 0: this is the first session
};

}  // namespace vorn
