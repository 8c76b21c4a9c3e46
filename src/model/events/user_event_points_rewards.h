// How often the user has earned each reward of the points event's totaliser.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "foundation/time/date_time.h"
#include "model/profile/player_component.h"

namespace vorn {

class UserEventPointsRewards : public PlayerComponent {
 public:
  using PlayerComponent::PlayerComponent;

  // From now on the event that runs is the one that counts.
  void UpdateData();
  void PopulateFromTOs(const std::vector<commands::PointsEventRewardRecord>& records);

  // It counts for the event that ran then. He may hear of it when the next has begun.
  void AddReward(const std::string& rewardId, DateTime earned);
  int32_t AmountOfReward(const std::string& rewardId) const;

  // How often a reward can be earned; -1: without a limit.
  int32_t PrestigeTotal() const { return prestigeTotal_; }
  // Once for each run-through, and at least once.
  bool CanEarnMoreTotalizerRewards(const std::string& rewardId) const;

 private:
  void Count(const std::string& eventId, const std::string& rewardId, int32_t count);

  std::string eventId_;                                            // that is counted
  std::map<std::pair<std::string, std::string>, int32_t> counts_;  // by event and reward
  int32_t prestigeTotal_ = 0;
};

}  // namespace vorn
