// The server has granted a reward. It waits for its dialog, or is claimed or stashed in silence.
#pragma once

#include <functional>

#include "model/notifications/notification_base.h"
#include "model/rewards/reward_dialog_collection.h"
#include "records/forward.h"

namespace vorn {

// How a screen takes rewards out of the usual way; see NotificationsManager::rewardHandler.
struct RewardHandler {
  // True when it has dealt with the reward. May be empty, as may the other.
  std::function<bool(const GrantedReward&)> handle;
  // Gets the reply when a troop is claimed in silence; an empty one if there won't be any.
  std::function<void(const GrantedReward& troop, const commands::VornServiceResp&)> onTroopUnlocked;
};

class RewardNotification : public NotificationOf<&commands::NotificationTO::reward> {
 public:
  using NotificationOf::NotificationOf;
  static bool IsComplete(const commands::NotificationTO& to) {
    return to.reward && to.reward->rewardTemplate;
  }

 private:
  void OnAdded(NotificationPeriod period) override;
  void DefaultRewardHandler(const GrantedReward& reward);
  void Claim(const GrantedReward& reward);
};

}  // namespace vorn
