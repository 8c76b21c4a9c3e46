// The controls of edit mode, ui/home/edit/controls. Each calls the world's editor, and they follow
// its events. The home HUD shows and hides them.
#pragma once

#include <string>

#include "engine/scene/scene_object.h"
#include "screens/home/edit/editor_dependent.h"

namespace vorn {

class AlertToast;
class BuildingTouch;
class ButtonSymbol;
class Label;
class MultiCostButton;
class Sprite;

class WorldEditorUI : public EditorDependent {
 public:
  void CancelEditMode();         // without asking
  static void TellOfLostEdit();  // if a restart of the game has cut one short

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  void OnLateFrame() override;

  void HandleSelectionsChanged();
  void UpdateButtons();
  void ShowBatchUpgrade();
  void ShowBuildingInfo();
  void ShowToast(std::string text);
  void PanTo(const TileEntity& building);
  void SetHadFailedCommit(bool failed);

  void CommitEditClicked();
  void CancelEditClicked();
  void MultiSelectClicked() { Start(StartMultiSelect()); }
  FrameRoutine StartMultiSelect();
  void RotateLeftClicked();
  void RotateRightClicked();
  void BuildMoreClicked();
  void BatchUpgradeClicked();
  void ToggleInfoVisibleClicked();
  void RemoveSelection();
  void RemoveAll();

  Handle<BuildingTouch> touch_;
  Handle<ButtonSymbol> commitButton_;
  Handle<MultiCostButton> commitPrice_;        // of the building that the same button buys
  Handle<MultiCostButton> batchUpgradePrice_;  // of all that are selected
  Handle<SceneObject> multiSelectButton_, rotateLeftButton_, rotateRightButton_, buildMoreButton_,
      batchUpgradeButton_, removeButton_, removeAllButton_;
  Handle<Sprite> infoIcon_;
  Handle<Label> hint_;
  Handle<AlertToast> toast_;

  WorldEditor* editor_ = nullptr;
  bool hadFailedCommit_ = false;  // the commit button then offers to find room
  bool buildingInfoDue_ = true;
};

}  // namespace vorn
