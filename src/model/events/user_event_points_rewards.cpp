#include "model/events/user_event_points_rewards.h"

#include <utility>

#include "foundation/math/rounding.h"
#include "model/context/model_context.h"
#include "model/events/points_event_config.h"
#include "records/net/social_ops.h"

namespace vorn {

void UserEventPointsRewards::PopulateFromTOs(
    const std::vector<commands::PointsEventRewardRecord>& records) {
  const liveconfig::PointsEvent* event = Context().PointsEvents().GetCurrentVisiblePointsEvent();
  if (event) eventId_ = event->id;
  for (const commands::PointsEventRewardRecord& record : records) {
    if (!event || record.eventId != event->id) continue;
    for (const auto& reward : record.rewards) AddReward(reward.rewardId, reward.count);
  }
  UpdateData();
}

void UserEventPointsRewards::UpdateData() {
  const liveconfig::PointsEvent* running = Context().PointsEvents().GetCurrentRunningPointsEvent();
  if (!running) return;
  prestigeTotal_ = running->maxEventRunThroughs;
  if (std::exchange(eventId_, running->id) != running->id) counts_.clear();
}

void UserEventPointsRewards::AddReward(const std::string& rewardId, int32_t count) {
  int32_t& total = counts_[rewardId];
  total = Saturate(int64_t{total} + count);
}

int32_t UserEventPointsRewards::AmountOfReward(std::string_view rewardId) const {
  const auto found = counts_.find(rewardId);
  return found == counts_.end() ? 0 : found->second;
}

bool UserEventPointsRewards::CanEarnMoreTotalizerRewards(std::string_view rewardId) const {
  const int32_t amount = AmountOfReward(rewardId);
  return prestigeTotal_ == -1 || amount < prestigeTotal_ || amount == 0;
}

}  // namespace vorn
