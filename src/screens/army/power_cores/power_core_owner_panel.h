// Who carries a power core: a troop with its portrait and its stars, or a building. It is hidden
// while nobody does. See ui/parts/core_owner.
#pragma once

#include "engine/scene/component.h"

namespace vorn {

class Label;
class PowerCore;
class TroopStarComponent;
class UIScalingSprite;

class PowerCoreOwnerPanel : public Component {
 public:
  void Populate(const PowerCore* core);

  void Declare(Settings& settings) override;

 private:
  Handle<UIScalingSprite> ownerPortrait_;
  Handle<Label> ownerName_;
  Handle<TroopStarComponent> ownerStars_;
  Handle<SceneObject> portraitFrame_;  // round a troop's only
};

}  // namespace vorn
