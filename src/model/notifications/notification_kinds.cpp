/*
 * Turns a message into an object of the class registered for its type. The table is filled once,
 * at the first call of All(), partly here and partly by the Register functions of the other
 * groups, and is handed out as const. Create() looks the type up and lets the maker found there
 * check the payload and build the object.
 */
#include "model/notifications/notification_kinds.h"

#include "foundation/logging/logger.h"
#include "model/chat/chat_notification.h"
#include "model/notifications/alliance_membership_notification.h"
#include "model/notifications/alliance_notifications.h"
#include "model/notifications/contest_notifications.h"
#include "model/notifications/player_notifications.h"
#include "model/notifications/reward_notification.h"

namespace vorn {

std::shared_ptr<NotificationBase> NotificationKinds::Create(ModelContext& context,
                                                            commands::NotificationTO to) const {
  const auto maker = makers_.find(to.type);
  if (maker == makers_.end()) {
    Logger::WarnCh(LogChannels::Comms, "Failed to find class mapping for", to.type);
    return nullptr;
  }
  // The maker gets `to` by reference and moves from it only when IsComplete() passes, so after a
  // null result the type and id are still there for the warning.
  std::shared_ptr<NotificationBase> notification = maker->second(context, to);
  if (!notification) {
    Logger::WarnCh(LogChannels::Notification, "Notification lacks its payload.", to.type, to.id);
  }
  return notification;
}

const NotificationKinds& NotificationKinds::All() {
  static const NotificationKinds all = [] {
    using commands::NotificationType;
    NotificationKinds kinds;
    kinds.Register<ChatNotification>(NotificationType::Chat);
    kinds.Register<RewardNotification>(NotificationType::Reward);
    kinds.Register<AllianceMembershipNotification>(NotificationType::AllianceMembership);
    RegisterAllianceNotifications(kinds);
    RegisterContestNotifications(kinds);
    RegisterPlayerNotifications(kinds);
    return kinds;
  }();
  return all;
}

}  // namespace vorn
