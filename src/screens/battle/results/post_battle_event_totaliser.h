// How far a battle's points have brought the user towards the next prize of the event.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/scene/component.h"
#include "records/config/live.h"
#include "ui/counters/number_of_number_counter.h"

namespace vorn {

class Label;
class ProgressBar;
class RewardPanelSymbol;

class PostBattleEventTotaliser : public Component {
 public:
  // False if the event has no prizes to show, or is over.
  bool SetUpWon(int32_t pointsWon);
  void CountUp();  // from where he stood before the battle

  void Declare(Settings& settings) override;

 private:
  void ShowPrevious(const liveconfig::TotaliserReward& milestone, int32_t offset);
  void ShowNext(const liveconfig::TotaliserReward& milestone);
  void ShowClaimed(const std::string& rewardId);
  void Reach();
  void OnDisabled() override { SetSounding(false); }
  void SetSounding(bool sounding);

  Handle<SceneObject> previous_;
  Handle<RewardPanelSymbol> previousReward_, nextReward_;
  Handle<Label> previousValueLabel_, nextValueLabel_, totalEventPointsLabel_;
  Handle<Label> prizeTitleLabel_, prizeName_;
  Handle<ProgressBar> progressBar_;
  Handle<SceneObject> nextTick_, onRewardVfx_, claimedVeil_;
  float progressBarDelay_ = 1.2f;

  int32_t end_ = 0, target_ = 0;
  bool canBeEarned_ = true;
  bool isSounding_ = false;
  std::optional<NumberOfNumberCounter> counter_;
};

}  // namespace vorn
