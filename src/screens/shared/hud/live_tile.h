// A tile of the home HUD for what is there for a while only, on ui/shared/hud/live_tile. It looks
// again when its countdown has ended, when the live config has changed and when it said that it
// would.
#pragma once

#include "engine/scene/component.h"

namespace vorn {

class Countdown;
class UIScalingSprite;

class LiveTile : public Component {
 public:
  void Declare(Settings& settings) override;

 protected:
  // Shows what there is now, and gives the seconds until it wants to look again.
  virtual float ShowCurrent() = 0;
  void LookAgain();

  // Who overrides them calls them too.
  void OnCreated() override;
  void OnEnabled() override { LookAgain(); }
  void OnFrame() override;

  Handle<SceneObject> switchRoot_;  // to be shown while there is something
  Handle<Countdown> countdown_;
  Handle<UIScalingSprite> buttonImage_;

 private:
  float secondsUntilNextLook_ = 0;
};

}  // namespace vorn
