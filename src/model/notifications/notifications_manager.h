// Where the server's news comes in. Each message is applied once, by the class of its kind, however
// often it arrives in a session. Messages must be linked to the config.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <unordered_set>
#include <vector>

#include "foundation/collections/event.h"
#include "model/notifications/notification_base.h"
#include "records/forward.h"

namespace vorn {

struct RewardHandler;

class NotificationsManager {
 public:
  explicit NotificationsManager(ModelContext& context) : context_(context) {}

  // The oldest first.
  void Add(std::vector<commands::NotificationTO> batch, NotificationPeriod period);
  // Until the user's profile is filled a live one is held back, and any other dropped.
  void Add(commands::NotificationTO to, NotificationPeriod period);
  // For when the sync has filled the profile: what was held back, the history, what was missed.
  void AddFromSync(const commands::RespSync& sync);
  // It counts again if it comes once more, as to a chat that was emptied meanwhile.
  void Forget(const std::string& id) { pastNotificationIds_.erase(id); }
  // A message of the operators' as if it came from the server, each time that this is called.
  void AddDebugMessage(const liveconfig::DebugMessage& message);

  // Inside a batch, where nothing should open at once.
  bool IsCurrentlyProcessing() const { return currentlyProcessing_; }

  Event<const NotificationBase&> added;   // once it has been applied
  Event<const ToastTexts&> toastWanted;   // for the home base, whenever that is next shown
  Event<const std::string&> alertWanted;  // now

  // A screen that deals with rewards itself; it does so for as long as it keeps the handler.
  std::weak_ptr<const RewardHandler> rewardHandler;

  // ---- News that later news can make obsolete ----
  void RegisterSupersedable(std::shared_ptr<NotificationBase> notification);
  void SupersedPastNotificationsOf(const std::shared_ptr<const NotificationBase>& parent,
                                   const std::function<bool(const NotificationBase&)>& matches);

 private:
  bool HasFilledProfile() const;
  void FlushPreSyncLiveNotifications();
  void Dispatch(commands::NotificationTO to, NotificationPeriod period);

  ModelContext& context_;
  std::unordered_set<std::string> pastNotificationIds_;
  std::vector<commands::NotificationTO> preSyncLiveNotifications_;
  std::vector<std::shared_ptr<NotificationBase>> supersedables_;
  bool currentlyProcessing_ = false;
};

}  // namespace vorn
