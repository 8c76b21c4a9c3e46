// How often the user has earned each reward of the points event's totaliser.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "model/profile/player_component.h"

namespace vorn {

class UserEventPointsRewards : public PlayerComponent {
 public:
  using PlayerComponent::PlayerComponent;

  // For the event that runs now. The next one begins without any.
  void UpdateData();
  // Adds the counts of the event that is shown now.
  void PopulateFromTOs(const std::vector<commands::PointsEventRewardRecord>& records);

  void AddReward(const std::string& rewardId, int32_t count);
  int32_t AmountOfReward(std::string_view rewardId) const;

  // How often a reward can be earned; -1: without a limit.
  int32_t PrestigeTotal() const { return prestigeTotal_; }
  // Once for each run-through, and at least once.
  bool CanEarnMoreTotalizerRewards(std::string_view rewardId) const;

 private:
  std::string eventId_;  // that is counted
  std::map<std::string, int32_t, std::less<>> counts_;
  int32_t prestigeTotal_ = 0;
};

}  // namespace vorn
