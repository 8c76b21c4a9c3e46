// The HUD of the home base, ui/home/hud. It shows one of three groups of controls, opens the main
// screens, and hides behind dialogs. While it is shown the player is free, so it is what lets the
// session's waiting news out, one piece a frame.
#pragma once

#include <vector>

#include "screens/shared/hud/base_hud_ui.h"
#include "screens/shared/hud/world_tap.h"

namespace vorn {

class BuildingTouch;
class CanvasContextMenu;
class CanvasTroopHud;
class RoosterSymbol;

class CanvasHud : public BaseHudUi {
 public:
  // For the current world view; hidden until it is made visible. Null without a template.
  static CanvasHud* Load();
  static CanvasHud* Find();  // also behind a dialog; null in any other world

  bool OkToEnable() const override;
  bool ContextIsOpen() const;  // a building's menu, or the panel over an obstacle

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnFirstFrame() override;
  void OnDisabled() override;
  void OnFrame() override;
  void OnLateFrame() override;

  void HandleOnDialogOpen(bool opened);
  void CloseContext();
  void FollowSideBar();
  void UpdateUIModeView();
  void RefreshRoosters();
  void HandleEscKey();

  void OpenHub();
  void Rankings();
  void FeedbackClicked();
  void ShopClicked();
  void ShowSpaceShip();
  void OpenAlliance();
  void StartEditModeClicked();
  void BattleClicked();
  void BattleLogClicked();
  void BattleSelfClicked();

  // One of the three is shown.
  Handle<SceneObject> canvasUI_, editModeUI_, troopModeUI_;
  Handle<CanvasTroopHud> troopTapHandler_;
  Handle<CanvasContextMenu> contextMenu_;
  Handle<BuildingTouch> buildingTouch_;
  WorldTap tapBesideChat_;
  std::vector<Handle<SceneObject>> hiddenByContextMenu_;
  std::vector<Handle<SceneObject>> hiddenByDeparture_;  // while the squad flies off to a battle
  Handle<SceneObject> feedbackButton_, rankingsButton_;
  Handle<SceneObject> battleSelfButton_;  // for developers: against one's own base
  Handle<SceneObject> alliance_;
  Handle<RoosterSymbol> shopRooster_, logRooster_, battleRooster_, kingdomRooster_;
};

}  // namespace vorn
