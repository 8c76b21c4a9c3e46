// A milestone of an event: what it brings, and at how many points.
#pragma once

#include "engine/scene/component.h"
#include "records/config/live.h"

namespace vorn {

class EventPointsAmountSymbol;
class Label;
class RewardPanelSymbol;

class PointsEventRewardItem : public Component {
 public:
  // `offset`: the points of the rounds before this one.
  void SetupReward(const liveconfig::TotaliserReward& milestone, int32_t offset);
  void SetObtained(bool obtained);

  void Declare(Settings& settings) override;

 private:
  void ShowWhetherClaimed(const std::string& rewardId);
  void ShowCrystalContents();

  Handle<RewardPanelSymbol> reward_;
  Handle<EventPointsAmountSymbol> points_;
  Handle<SceneObject> contentsButton_;  // only for a crystal
  Handle<SceneObject> prizeObtained_;
  Handle<SceneObject> glow_, claimedVeil_;  // while it can be earned, and afterwards
  Handle<Label> claimedLabel_;

  const config::ClientChestTemplate* crystal_ = nullptr;
};

}  // namespace vorn
