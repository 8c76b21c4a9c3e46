// The tile of one reward: ui/shop/rewards/tile. Where it has an Arrival, an amount counts up from
// nothing as the tile arrives.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/scene/component.h"
#include "records/config/reward.h"
#include "ui/counters/animated_number.h"

namespace vorn {

class Arrival;
class Label;
class PortraitPanelSymbol;
class RewardPanelSymbol;
class Widget;

class RewardInfo : public Component {
 public:
  void Setup(const config::BaseReward* reward, int32_t count);
  // For a troop that the player has: what he gets instead.
  void ExplainDuplicate(const config::BaseReward& troop);
  void DelayArrival(float seconds);  // by so much more
  // Tiles side by side: each keeps room for the texts that another has, so the pictures are level.
  static void LineUp(const std::vector<RewardInfo*>& tiles);

  // All of it; none for a reward of another kind.
  const std::optional<config::Resource>& Currency() const { return currency_; }

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void ExplainIfNew(const config::Resource& resource);
  void ShowTroop(const config::TroopUnlockReward& reward);
  void ShowContents();
  void CountUp();
  void DrawAmount();

  Handle<RewardPanelSymbol> rewardImage_;
  Handle<PortraitPanelSymbol> troop_;  // in the place of that picture
  Handle<Label> titleLabel_, rewardTypeHeader_, description_;
  Handle<Widget> textsAbove_, textsBelow_;  // hold the last two
  Handle<SceneObject> infoButton_;          // only for a crystal
  Handle<Arrival> arrival_;
  float countSeconds_ = 0.6f;

  const config::ClientChestTemplate* chest_ = nullptr;
  std::optional<config::Resource> currency_;
  AnimatedNumber amount_{*this, [this] { DrawAmount(); }};
};

}  // namespace vorn
