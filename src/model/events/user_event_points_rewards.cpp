/*
 * Tallies earned rewards by event and reward id, and answers for the one event in eventId_.
 * Loading fills the tally first and picks the event after. A reward that is reported late goes to
 * the event that ran when it was earned, so it needn't change what AmountOfReward returns.
 */
#include "model/events/user_event_points_rewards.h"

#include "foundation/math/rounding.h"
#include "model/context/model_context.h"
#include "model/events/points_event_config.h"
#include "records/net/social_ops.h"

namespace vorn {

void UserEventPointsRewards::PopulateFromTOs(
    const std::vector<commands::PointsEventRewardRecord>& records) {
  for (const commands::PointsEventRewardRecord& record : records) {
    for (const auto& reward : record.rewards) Count(record.eventId, reward.rewardId, reward.count);
  }
  const liveconfig::PointsEvent* event = Context().PointsEvents().GetCurrentVisiblePointsEvent();
  // This holds only while no event runs: UpdateData puts the running one in its place.
  eventId_ = event ? event->id : "";
  UpdateData();
}

void UserEventPointsRewards::UpdateData() {
  const liveconfig::PointsEvent* running = Context().PointsEvents().GetCurrentRunningPointsEvent();
  if (!running) return;
  prestigeTotal_ = running->maxEventRunThroughs;
  eventId_ = running->id;
}

void UserEventPointsRewards::Count(const std::string& eventId, const std::string& rewardId,
                                   int32_t count) {
  int32_t& total = counts_[{eventId, rewardId}];
  // Added in 64 bits, so the sum can't overflow before Saturate narrows it.
  total = Saturate(int64_t{total} + count);
}

void UserEventPointsRewards::AddReward(const std::string& rewardId, DateTime earned) {
  const liveconfig::PointsEvent* event = Context().PointsEvents().GetRunningPointsEventAt(earned);
  Count(event ? event->id : eventId_, rewardId, 1);
}

int32_t UserEventPointsRewards::AmountOfReward(const std::string& rewardId) const {
  const auto found = counts_.find({eventId_, rewardId});
  return found == counts_.end() ? 0 : found->second;
}

bool UserEventPointsRewards::CanEarnMoreTotalizerRewards(const std::string& rewardId) const {
  const int32_t amount = AmountOfReward(rewardId);
  // With a total of 3, amounts 0 to 2 pass and 3 doesn't; with 0, only the first passes.
  return prestigeTotal_ == -1 || amount < prestigeTotal_ || amount == 0;
}

}  // namespace vorn
