#include "model/chat/chat_notification.h"

#include <algorithm>
#include <utility>

#include "foundation/text/lang.h"
#include "foundation/text/split.h"
#include "model/chat/chats_manager.h"
#include "model/context/model_context.h"
#include "model/profile/player_name.h"
#include "model/profile/user_profile.h"
#include "records/config/action.h"

namespace vorn {

ChatNotification::ChatNotification(ModelContext& context, commands::NotificationTO to)
    : NotificationOf(context, std::move(to)) {
  SetTimestamp(Payload().timestamp);
}

std::shared_ptr<ChatNotification> ChatNotification::CreateLocal(ModelContext& context,
                                                                model::ChatTO line) {
  commands::NotificationTO to;
  to.type = commands::NotificationType::Chat;
  to.timestamp = line.timestamp;
  to.chat = std::move(line);
  return std::make_shared<ChatNotification>(context, std::move(to));
}

std::string ChatNotification::GetBasicText() const {
  const model::ChatTO& line = Payload();
  const bool isGame = line.senderName.empty() && line.senderClide.empty();
  if (line.scope == ChatScope::Whisper || isGame) return GetWords();
  return ShownName(line.senderName) + ": " + GetWords();
}

std::string ChatNotification::GetWords() const {
  const model::ChatTO& line = Payload();
  const bool showsBattle = std::ranges::any_of(line.actions, [](const auto& action) {
    return veskel::As<config::ShowReplayAction>(action.get()) != nullptr;
  });
  return showsBattle && Trim(line.message).empty()
             ? Lang::Tran("replay-share-wordless", "A battle to watch")
             : line.message;
}

bool ChatNotification::CanUseBbCode() const {
  return Payload().senderClide.empty() || ScopeAllowsBbCode(Payload().scope);
}

void ChatNotification::OnAdded(NotificationPeriod period) {
  const model::ChatTO& line = Payload();
  const bool isOwn = line.senderClide == User().clide;
  ChatsManager& chat = Context().Chat();
  ChatChannel* channel = nullptr;
  if (line.scope == ChatScope::Whisper) {
    channel = isOwn ? &chat.GetWhisperChannel(line.targetClide, line.targetName)
                    : &chat.GetWhisperChannel(line.senderClide, line.senderName);
  } else if (chat.MaySee(line.scope) && !chat.IsOfAnotherContest(line)) {
    channel = &chat.GetScopeChannel(line.scope);
  }
  if (!channel) return;
  if (isOwn && period == NotificationPeriod::Live) {
    channel->Confirm(SharedItem());
  } else if (isOwn) {
    channel->Add(SharedItem(), /*read=*/true);
  } else {
    channel->Hear(SharedItem(), period);
  }
}

}  // namespace vorn
