// A look at somebody else's base: the way there, and the HUD that tells whose it is and leads back.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "screens/shared/hud/base_hud_ui.h"
#include "ui/curtain/transition.h"

namespace vorn {

class BuildingInfoTip;
class Label;
class VornServiceResult;
class WorldSetup;

// Fetches that player behind the curtain and travels to his base. `exitOverride` is what ends the
// visit in place of the way home; `canHaveUpgradingState` shows the work on his buildings.
RoutineHandle StartVisitRoutine(std::string clide, std::function<void()> exitOverride = {},
                                bool canHaveUpgradingState = false);

// To a base, as the server has answered; or else he is told why not.
void GoScouting(std::unique_ptr<WorldSetup> setup, const VornServiceResult& result,
                Transition::Lock curtain);

class VisitHud : public BaseHudUi {
 public:
  static VisitHud* Show();  // for the current world view; null without a template

  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;
  void OnFrame() override;
  void ShowBattleButton();
  void BattleNow();
  void ExitClicked();
  void ProfileClicked();

  Handle<Label> caption_, label_, allianceName_;
  Handle<BuildingInfoTip> buildingInfo_;  // of the building that he taps
  Handle<SceneObject> profile_;           // leads to the host's card
  Handle<SceneObject> battleButton_;      // over a base that he may attack now, in a raid or a war
  RoutineHandle attack_;
};

}  // namespace vorn
