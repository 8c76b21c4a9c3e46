// The picture of a reward of any kind, with its name and how many there are:
// ui/shop/rewards/picture. It can be set up again and again. For a tile that also shows other
// things than rewards, take a PortraitPanelSymbol.
#pragma once

#include <cstdint>
#include <string>

#include "engine/scene/component.h"
#include "model/rewards/reward_details.h"

namespace vorn {

class CustomTextTooltipAnchor;
class Label;
class PowerCore2D;
class UIScalingSprite;

// "x 3"; empty for a single one.
std::string QuantityText(int64_t quantity);

class RewardPanelSymbol : public Component {
 public:
  // Gives what it shows, which is empty for a kind of reward that nothing describes.
  RewardDetailObject Setup(const config::BaseReward* reward, int32_t count);

  void Declare(Settings& settings) override;

 private:
  Handle<UIScalingSprite> picture_;
  Handle<PowerCore2D> powerCore_;
  Handle<SceneObject> withoutPicture_;  // for a reward that has none
  Handle<Label> nameLabel_, quantityLabel_;
  Handle<CustomTextTooltipAnchor> explanation_;  // what it is, and what for
};

}  // namespace vorn
