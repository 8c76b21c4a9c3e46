// Lets the player tap a troop that strolls about his base. The camera closes in on it, a header
// tells who it is, and no building can be selected meanwhile.
#pragma once

#include "engine/scene/component.h"
#include "records/forward.h"
#include "screens/shared/hud/world_tap.h"

namespace vorn {

class BarSymbol;
class Label;
class PortraitPanelSymbol;
class TileEntity;

class CanvasTroopHud : public Component {
 public:
  bool IsTroopSelected() const { return selected_ != nullptr; }
  void SetSelectedEntity(const TileEntity* troop);  // of the home base; null ends the inspection
  Event<> selectionChanged;

  bool readsTaps = true;                 // not while they are meant for a building's menu
  bool TakesTapAt(Vector2 pixel) const;  // a troop is there, perhaps before a building

  void Declare(Settings& settings) override;

 private:
  void OnDisabled() override { ClearSelection(); }
  void OnFrame() override;
  void OnLateFrame() override;

  void ClearSelection();
  void NextClicked() { Step(/*backwards=*/false); }
  void PrevClicked() { Step(/*backwards=*/true); }
  void Step(bool backwards);
  void ShowHeader(const config::TroopTemplate& troop);
  void ShowProgress(const config::TroopTemplate& troop);

  Handle<Label> nameLabel_, powerAmount_, currentLevel_, nextLevel_;
  Handle<PortraitPanelSymbol> portrait_;  // with its class, its power and its stars
  Handle<BarSymbol> xpBar_;

  const TileEntity* selected_ = nullptr;  // the HUD is disabled before the world ends
  WorldTap tap_;
};

}  // namespace vorn
