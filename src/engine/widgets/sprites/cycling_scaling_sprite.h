// Fades the scaling sprite on its object through a list of pictures, round and round.
// No screen has one yet: the workshop's cards turn together with their texts.
#pragma once

#include <functional>
#include <vector>

#include "engine/tweens/tween.h"
#include "engine/widgets/sprites/ui_scaling_sprite.h"

namespace vorn {

class CyclingScalingSprite : public Component {
 public:
  using ShowSprite = std::function<void(UIScalingSprite&)>;  // loads one picture into it

  void AddSprite(ShowSprite show, bool showNow);
  void ClearSprites() { sprites_.clear(); }

  // While its object is active and it has two pictures. Each is shown whole for so long.
  void StartCycling(float delaySeconds);
  void StopCycling();

  float Alpha() const { return GetSprite().Alpha(); }
  void SetAlpha(float alpha);

 private:
  UIScalingSprite& GetSprite() const;
  FrameRoutine Cycle(float delaySeconds);
  Seconds FadeTo(float alpha);  // gives how long that takes

  std::vector<ShowSprite> sprites_;
  size_t index_ = 0;
  Tween fade_;
};

}  // namespace vorn
