// The card over a troop of the squad: who it is, how strong, and how long it still has to rest
// or to stay in the workshop.
#pragma once

#include "engine/scene/scene_object.h"
#include "records/forward.h"

namespace vorn {

class Countdown;
class Label;
class LimitedTimeBanner;
class PowerCoreIndicator;
class Sprite;
class TroopStarComponent;

class BattleSelectedTroopOverlay : public Component {
 public:
  void Setup(const config::TroopTemplate* troop);  // hidden for null

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void ShowAbsence(const config::TroopTemplate& troop);
  void ShowPowerCore(const config::TroopTemplate& troop);

  Handle<Label> nameLabel_, levelLabel_, powerLabel_;
  Handle<TroopStarComponent> stars_;
  Handle<Sprite> classIcon_;
  Handle<Countdown> readyTime_;
  Handle<SceneObject> switchedOffForReadyTime_;
  Handle<SceneObject> rank_, inWorkshop_;  // one of them
  Handle<PowerCoreIndicator> powerCoreEquippedIndicator_;
  Handle<LimitedTimeBanner> countdownLimitedTime_;  // until its power core expires
};

}  // namespace vorn
