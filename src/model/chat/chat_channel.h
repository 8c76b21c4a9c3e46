// The lines of one scope of the chat, in the order in which they came.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/collections/event.h"
#include "foundation/time/date_time.h"
#include "model/chat/chat_item.h"
#include "records/forward.h"

namespace vorn {

class ChatChannel {
 public:
  ChatChannel(ModelContext& context, ChatScope scope) : context_(context), scope_(scope) {}
  virtual ~ChatChannel() = default;

  ChatScope Scope() const { return scope_; }
  std::string contestId;  // of a contest's channel; it goes with the user's lines

  // ---- The lines ----
  const std::vector<std::shared_ptr<ChatItem>>& Chats() const { return chats_; }
  void Add(std::shared_ptr<ChatItem> item, bool read);
  // News from the server. What has come since he last looked is unread, also after a restart.
  void Hear(std::shared_ptr<ChatItem> item, NotificationPeriod period);
  // The server's copy of a line that AddUserChat has shown takes its place. If the server heard
  // others first, it goes behind them, so that everybody reads the same order.
  void Confirm(std::shared_ptr<ChatItem> item);
  // Takes out the first open request of that player to join.
  void RemoveRequest(std::string_view clide);
  void Clear();
  Event<ChatItem&> added;
  Event<> rearranged;  // some lines have another place, or are gone

  // The newest time of a line, and the id of the last line from the server that set it.
  DateTime LastEntryTime() const { return lastEntryTime_; }
  const std::string& LastChatId() const { return lastChatId_; }

  int32_t UnreadCount() const { return unreadCount_; }
  void MarkAsRead();
  Event<> readCountChanged;

  // ---- The user's lines ----
  bool InputAllowed() const { return scope_ != ChatScope::AllianceNotification; }
  virtual void PopulateSendReqScope(commands::ReqSendChat& req) const;
  // Shows a line that is being sent, without waiting for the server's copy. `action` may be null.
  void AddUserChat(const UserProfile& user, const std::string& message,
                   const veskel::Box<config::BaseAction>& action);

  // ---- How it is shown; null for no flag ----
  virtual std::string GetChannelName() const;
  const config::AllianceFlag* GetAllianceFlag() const;
  virtual const config::PersonalFlag* GetPersonalFlag() const { return nullptr; }
  virtual float SecondsSinceActivity() const { return 0; }

 protected:
  ModelContext& Context() const { return context_; }

 private:
  void MoveLastByDate();
  virtual std::string Key() const;  // among all channels of the user
  bool HadRead(int64_t timestamp, NotificationPeriod period);

  ModelContext& context_;
  const ChatScope scope_;
  std::vector<std::shared_ptr<ChatItem>> chats_;
  DateTime lastEntryTime_ = kMinDateTime;
  std::string lastChatId_;
  int32_t unreadCount_ = 0;
  // By the server's clock of news, which stamps each differently. [Unix ms]
  int64_t heardUntil_ = 0;
  std::optional<int64_t> readUntil_;  // none: the device doesn't know
  bool hasAskedDevice_ = false;
};

}  // namespace vorn
