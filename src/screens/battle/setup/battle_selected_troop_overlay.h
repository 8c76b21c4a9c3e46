// The card over a troop of the squad: who it is, how strong, and how long it still has to rest.
// One in the workshop has left its place, so there it says for how long that is free.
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
  void AskToFetch();  // him whose weapon is done
  void ShowPowerCore(const config::TroopTemplate& troop);

  Handle<Label> nameLabel_, levelLabel_, powerLabel_;
  Handle<Label> inWorkshop_;  // in the place of name and rank
  Handle<TroopStarComponent> stars_;
  Handle<Sprite> classIcon_;
  Handle<Countdown> readyTime_;
  Handle<SceneObject> switchedOffForReadyTime_;
  Handle<SceneObject> rank_;
  Handle<PowerCoreIndicator> powerCoreEquippedIndicator_;
  Handle<LimitedTimeBanner> countdownLimitedTime_;  // until its power core expires
};

}  // namespace vorn
