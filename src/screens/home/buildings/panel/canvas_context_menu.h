// The menu of the one selected building, ui/home/buildings/panel/menu: its name, the panel of its
// type, and the ways to move it and to build another. An obstacle gets no menu; its panel floats
// over it.
#pragma once

#include <array>
#include <optional>

#include "engine/scene/scene_object.h"
#include "foundation/math/vector2.h"
#include "view/highlights/signs_aside.h"
#include "view/world/world_dependent.h"

namespace vorn {

class CanvasContextBase;
class IsoCamera;
class Label;
class ObjectTemplate;
class SpotLightUI;
class TileEntity;
class WorldEditor;

class CanvasContextMenu : public WorldDependent {
 public:
  bool Opened() const { return opened_; }
  Event<bool> openStateChanged;   // as it begins to open or to close
  bool IsSubContextOpen() const;  // a panel is on the screen, in the menu or over an obstacle
  TileEntity* CurrentEntity() const { return entity_; }  // null while nothing is shown

  void Close();  // and it clears the selection
  void CloseInstantly() { DoClose(0); }

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnFrame() override;
  void OnDisabled() override;
  void OnDestroyed() override;

  static WorldEditor* Editor();
  IsoCamera* WorldCamera() const;

  void FollowSelection();
  void SetCurrentEntity(TileEntity* entity);
  void Open(TileEntity& entity);
  void PanTo(const TileEntity& entity);
  void PanBack();
  void SetOpened(bool opened, float fadeSeconds);
  void DoClose(float fadeSeconds);

  void DrawSelection();
  void ShowInMenu(const ObjectTemplate* panel);
  void ShowAsOverlay(const ObjectTemplate* panel);
  void OnPanelEnded();

  void MoveClicked();
  void BuildMoreClicked();
  void BackClicked();

  Handle<SceneObject> container_;  // all that fades
  Handle<Label> itemNameLabel_, itemLevelLabel_;
  Handle<SceneObject> subContextHolder_;
  Handle<SceneObject> moveButton_, moveHelpLabel_, buildMoreButton_;
  Handle<const ObjectTemplate> spotlightPrefab_;
  // Beside the HUD: it fades out also when a dialog hides that, while the dialog's veil fades in.
  Handle<SpotLightUI> spotlight_;
  float fadeInSeconds_ = 0.5f;

  bool opened_ = false;
  bool selectionInvalidated_ = true;
  TileEntity* entity_ = nullptr;
  std::optional<SignsAside> signs_;  // while the menu is open
  std::array<Subscription, 2> onWork_;

  Handle<CanvasContextBase> panel_;  // it stays while the menu is closed, for the next of its kind
  Handle<const ObjectTemplate> panelTemplate_;
  Handle<CanvasContextBase> overlay_;

  Vector2 viewBefore_;          // the menu opened
  bool movedByPlayer_ = false;  // since then
  Subscription onMovedByPlayer_;
  bool goesBack_ = false;  // the last pan was on its way there
};

}  // namespace vorn
