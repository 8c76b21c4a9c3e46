// Lets the attacker look at the defender's buildings before he commits his troops: a tap selects
// one, and this tells what it is and what it can take and deal.
#pragma once

#include "engine/scene/scene_object.h"
#include "screens/shared/hud/world_tap.h"
#include "view/world/world_dependent.h"

namespace vorn {

class Label;
class PowerCoreMenuItem;
class TileEntity;
class Tweener;
class UIScalingSprite;

class BuildingInfoTip : public WorldDependent {
 public:
  void SetAvailable(bool available);  // without, nothing is selected and taps don't count

  void Declare(Settings& settings) override;

 private:
  void OnFrame() override;

  TileEntity* GetBuildingAt(Vector2 screenPoint) const;
  void Select(TileEntity* building);
  void UpdateInfo(const TileEntity& building);
  void ShowTexts(const TileEntity& building);
  void ShowStats(const TileEntity& building);
  void ShowRaidInfo(const TileEntity& building);

  Handle<SceneObject> infoContainer_;
  Handle<Label> nameLabel_, descLabel_, levelLabel_;
  Handle<UIScalingSprite> buildingIcon_;
  Handle<SceneObject> health_, damage_, mana_, raidInfo_;  // each around its label
  Handle<Label> healthAmount_, damageAmount_, manaAmount_, raidText_;
  Handle<PowerCoreMenuItem> powerCoreInfo_;
  Handle<Tweener> updateAnimation_;  // plays whenever it is filled
  float fadeSeconds_ = 0.15f;

  bool available_ = true;
  WorldTap tap_;
  TileEntity* selected_ = nullptr;  // the HUD ends before the world
};

}  // namespace vorn
