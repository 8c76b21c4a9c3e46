// One base of the RaidBasesDialog: how it stands, and the ways to it.
#pragma once

#include <string>

#include "engine/scene/component.h"
#include "records/config/live.h"
#include "system/routines/frame_routine.h"

namespace vorn {

struct AllianceRaidBaseStats;
class Countdown;
class EventPointsAmountSymbol;
class Label;
class MultiCostButton;
class ProgressBar;
class UIScalingSprite;
class Widget;

// Of its health, in whole percent. Neither a scratch nor a last wall counts as nothing.
int32_t GetShownDestruction(const AllianceRaidBaseStats& stats);

class RaidBattleZoneItem : public Component {
 public:
  void Populate(const std::string& eventId, const liveconfig::AllianceRaidBase& base);

  void Declare(Settings& settings) override;

 private:
  void BattleClicked();
  void ScoutClicked();
  void OnInfoButtonClicked();

  Handle<Label> nameLabel_, percentage_, bannerLabel_;
  Handle<Countdown> freeAt_;  // at the latest, while somebody else is there
  Handle<UIScalingSprite> imageSprite_;
  Handle<Widget> figures_;  // of the destruction and the points; not before they are known
  Handle<ProgressBar> destructionBar_;
  Handle<EventPointsAmountSymbol> pointsRemaining_;
  Handle<MultiCostButton> button_;
  Handle<SceneObject> infoButton_;                     // once there is damage
  Handle<SceneObject> available_, locked_, complete_;  // one of them is shown

  std::string eventId_;
  liveconfig::AllianceRaidBase base_;
  RoutineHandle way_;
};

}  // namespace vorn
