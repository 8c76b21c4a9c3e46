/*
 * Brings messages in singly, in batches or from a sync, and checks the profile and the id before
 * Dispatch() makes the notification, applies it and raises `added`. Live ones that come before the
 * profile is filled wait in a list until AddFromSync() plays them, ahead of the sync's own two
 * lists. A further list holds the notifications that a later one may mark as superseded.
 */
#include "model/notifications/notifications_manager.h"

#include <algorithm>
#include <utility>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "model/context/model_context.h"
#include "model/notifications/notification_kinds.h"
#include "model/profile/user_profile.h"
#include "records/config/live.h"
#include "records/net/base_ops.h"
#include "records/record.h"

namespace vorn {

using commands::NotificationTO;

void NotificationsManager::Add(std::vector<NotificationTO> batch, NotificationPeriod period) {
  // Also when a kind throws, and to what it was when this batch came inside another.
  struct Restore {
    bool& flag;
    const bool before;
    ~Restore() { flag = before; }
  } restore{currentlyProcessing_, std::exchange(currentlyProcessing_, true)};

  // Equal timestamps keep their order of arrival: 5a, 3, 5b are applied as 3, 5a, 5b.
  std::ranges::stable_sort(batch, {}, &NotificationTO::timestamp);
  for (NotificationTO& to : batch) Add(std::move(to), period);
}

void NotificationsManager::Add(NotificationTO to, NotificationPeriod period) {
  if (HasFilledProfile()) {
    // The id is noted before the dispatch, so a message that yields no notification isn't tried
    // again either, until Forget() drops its id.
    if (pastNotificationIds_.insert(to.id).second) Dispatch(std::move(to), period);
  } else if (period == NotificationPeriod::Live) {
    preSyncLiveNotifications_.push_back(std::move(to));
  } else {
    Logger::WarnCh(LogChannels::Notification, "Notification added while profile is null.", to.type,
                   to.id, to.timestamp);
  }
}

void NotificationsManager::AddFromSync(const commands::RespSync& sync) {
  // What was held back goes first: if the sync lists the same id, that copy is skipped and the
  // period given here stands.
  FlushPreSyncLiveNotifications();
  Add(sync.historicNotifications, NotificationPeriod::Historic);
  Add(sync.missedNotifications, NotificationPeriod::AtSync);
}

void NotificationsManager::AddDebugMessage(const liveconfig::DebugMessage& message) {
  if (!HasFilledProfile()) return;
  // This message has no id and goes past Add(), where the check would let only the first empty id
  // through.
  NotificationTO to{.type = commands::NotificationType::SystemMessage,
                    .timestamp = static_cast<int64_t>(message.startTime)};
  to.systemMessage = commands::SystemMessageTO{.langKey = message.translatedMessage,
                                               .fallbackText = message.message,
                                               .expiry = static_cast<int64_t>(message.endTime)};
  Dispatch(std::move(to), NotificationPeriod::Live);
}

void NotificationsManager::FlushPreSyncLiveNotifications() {
  // The member is emptied before the loop, so an Add() that holds a message back can't change the
  // vector being walked.
  for (NotificationTO& to : std::exchange(preSyncLiveNotifications_, {})) {
    veskel::Link(to, context_.Data().Root());  // the sync may have brought another config
    // The sync has the contest after that stage, and the player after its price.
    const bool isStage = to.type == commands::NotificationType::ContestStageChange;
    Add(std::move(to), isStage ? NotificationPeriod::AtSync : NotificationPeriod::Live);
  }
}

bool NotificationsManager::HasFilledProfile() const {
  return context_.user && context_.user->IsFilled();
}

void NotificationsManager::Dispatch(NotificationTO to, NotificationPeriod period) {
  const auto notification = NotificationKinds::All().Create(context_, std::move(to));
  if (!notification) return;
  notification->Dispatch(period);
  added.Raise(*notification);
}

void NotificationsManager::RegisterSupersedable(std::shared_ptr<NotificationBase> notification) {
  if (!Contains(supersedables_, notification)) supersedables_.push_back(std::move(notification));
}

void NotificationsManager::SupersedPastNotificationsOf(
    const std::shared_ptr<const NotificationBase>& parent,
    const std::function<bool(const NotificationBase&)>& matches) {
  for (const auto& past : supersedables_) {
    // The parent is skipped because `supersededBy` owns what it points to; one that pointed to
    // itself would never be freed.
    if (past != parent && matches(*past)) past->supersededBy = parent;
  }
}

}  // namespace vorn
