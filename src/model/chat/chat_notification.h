// A line of the chat: one that the server brought, the echo of the user's own, or one that the game
// itself says, which has no sender's id.
#pragma once

#include <memory>
#include <span>
#include <string>

#include "model/chat/chat_item.h"

namespace vorn {

class ChatNotification : public NotificationOf<&commands::NotificationTO::chat, ChatItem> {
 public:
  ChatNotification(ModelContext& context, commands::NotificationTO to);
  // One of this device's own making. It is in no channel yet.
  static std::shared_ptr<ChatNotification> CreateLocal(ModelContext& context, model::ChatTO line);

  std::string GetBasicText() const override;
  // What is said. Who shows a battle may do so without a word, and each reads it in his language.
  std::string GetWords() const;
  bool CanUseBbCode() const override;
  std::span<const veskel::Box<config::BaseAction>> Actions() const override {
    return Payload().actions;
  }

 private:
  void OnAdded(NotificationPeriod period) override;
};

}  // namespace vorn
