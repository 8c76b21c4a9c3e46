#include "model/chat/chat_channel.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "foundation/collections/lists.h"
#include "foundation/text/lang.h"
#include "foundation/text/letter_case.h"
#include "model/alliance/alliance.h"
#include "model/chat/chat_notification.h"
#include "model/chat/chats_manager.h"
#include "model/context/model_context.h"
#include "model/notifications/notifications_manager.h"
#include "model/profile/player_info.h"
#include "model/profile/user_profile.h"
#include "records/net/social_ops.h"

namespace vorn {
namespace {

// A channel that bears the name and the flag of the user's alliance.
struct AllianceChannelName {
  ChatScope scope;
  std::string_view id;
  std::string_view fallback;
};

const AllianceChannelName* FindAllianceChannelName(ChatScope scope) {
  static constexpr AllianceChannelName kNames[] = {
      {ChatScope::Alliance, "channel-alliance", "Kingdom: [alliance]"},
      {ChatScope::Lords, "channel-lords", "[alliance] Lords"},
      {ChatScope::AllianceNotification, "channel-transmition-remote",
       "[alliance] Transmission Central"},
      {ChatScope::AllianceWarReplay, "channel-replay", "[alliance] War Replays"},
  };
  return Find(kNames, [scope](const AllianceChannelName& name) { return name.scope == scope; });
}

}  // namespace

void ChatChannel::Add(std::shared_ptr<ChatItem> item, bool read) {
  chats_.push_back(item);  // a copy, since whoever hears of it may clear the channel
  if (item->Timestamp() > lastEntryTime_) {
    lastEntryTime_ = item->Timestamp();
    if (!item->Id().empty()) lastChatId_ = item->Id();
  }
  if (!read) {
    ++unreadCount_;
    readCountChanged.Raise();
  }
  added.Raise(*item);
}

void ChatChannel::Hear(std::shared_ptr<ChatItem> item, NotificationPeriod period) {
  const int64_t timestamp = item->Source().timestamp;
  const bool read = HadRead(timestamp, period);
  heardUntil_ = std::max(heardUntil_, timestamp);
  const bool isFromGame = item->Id().empty();
  Add(std::move(item), read);
  if (isFromGame) MoveLastByDate();
}

// The game may tell of something long after it was.
void ChatChannel::MoveLastByDate() {
  if (chats_.empty()) return;
  const auto last = std::prev(chats_.end());
  const auto later = std::find_if(chats_.begin(), last, [&](const auto& each) {
    return each->Timestamp() > (*last)->Timestamp();
  });
  if (later == last) return;
  std::rotate(later, last, chats_.end());
  rearranged.Raise();
}

bool ChatChannel::HadRead(int64_t timestamp, NotificationPeriod period) {
  if (period == NotificationPeriod::Live) return false;
  if (!std::exchange(hasAskedDevice_, true)) readUntil_ = context_.Chat().ReadUntil(Key());
  if (!readUntil_) return period == NotificationPeriod::Historic;
  return timestamp <= *readUntil_;
}

std::string ChatChannel::Key() const {
  return std::string(Name(scope_));
}

void ChatChannel::Confirm(std::shared_ptr<ChatItem> item) {
  const auto shown = std::ranges::find_if(chats_, [&](const auto& each) {
    return each->Id().empty() && each->GetBasicText() == item->GetBasicText();
  });
  if (shown == chats_.end()) return;
  *shown = std::move(item);
  // Behind the last that the server has heard; those without an id are still on their way.
  const auto others = std::make_reverse_iterator(std::next(shown));
  const auto last =
      std::find_if(chats_.rbegin(), others, [](const auto& each) { return !each->Id().empty(); });
  if (last == others) return;
  std::rotate(shown, others.base(), last.base());
  rearranged.Raise();
}

void ChatChannel::RemoveRequest(std::string_view clide) {
  const auto request = std::ranges::find_if(chats_, [clide](const auto& item) {
    const model::AllianceMembershipRequestTO* change = item->Membership();
    return change && change->clide == clide && change->status == MembershipStatus::Requested;
  });
  if (request != chats_.end()) chats_.erase(request);
  rearranged.Raise();
}

void ChatChannel::Clear() {
  for (const auto& item : chats_) context_.Notifications().Forget(item->Id());
  chats_.clear();
  lastEntryTime_ = kMinDateTime;
  lastChatId_.clear();
  MarkAsRead();
}

void ChatChannel::MarkAsRead() {
  if (heardUntil_ > readUntil_.value_or(0)) {
    readUntil_ = heardUntil_;
    context_.Chat().SetReadUntil(Key(), heardUntil_);
  }
  if (std::exchange(unreadCount_, 0) != 0) readCountChanged.Raise();
}

void ChatChannel::PopulateSendReqScope(commands::ReqSendChat& req) const {
  req.scope = scope_;
  req.contestId = contestId;
}

void ChatChannel::AddUserChat(const UserProfile& user, const std::string& message,
                              const veskel::Box<config::BaseAction>& action) {
  model::ChatTO line;
  line.timestamp = DateTimeToUnixMs(context_.Now());
  line.scope = scope_;
  line.message = message;
  line.senderClide = user.clide;
  line.senderName = user.Name();
  if (user.Info().Flag()) line.flag = *user.Info().Flag();
  if (action) line.actions.push_back(action);
  Add(ChatNotification::CreateLocal(context_, std::move(line)), /*read=*/true);
}

std::string ChatChannel::GetChannelName() const {
  const Alliance* alliance = GetUserAlliance(context_);
  const AllianceChannelName* name = FindAllianceChannelName(scope_);
  if (alliance && name) {
    return Lang::Tran(name->id, {{"alliance", alliance->Name()}}, name->fallback);
  }
  return Lang::Tran("channel-" + ToLower(Name(scope_)), Name(scope_));
}

const config::AllianceFlag* ChatChannel::GetAllianceFlag() const {
  const Alliance* alliance = GetUserAlliance(context_);
  return alliance && FindAllianceChannelName(scope_) ? alliance->info.flag.get() : nullptr;
}

}  // namespace vorn
