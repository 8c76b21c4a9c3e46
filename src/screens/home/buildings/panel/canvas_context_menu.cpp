/*
 * Follows the selection in the world editor with a menu and a camera pan. Selection events only
 * set a flag; OnFrame() then compares the selection with entity_ and opens or closes. While a
 * building is shown, its work events lead back to DrawSelection(), which picks the panel by the
 * building's type and puts it into the menu or, for a removable obstacle, over the obstacle
 * itself. A panel that raises ended is dropped, and the menu closes with it. Edit mode closes
 * everything at once.
 */
#include "screens/home/buildings/panel/canvas_context_menu.h"

#include <utility>

#include "config/entities/buildings.h"
#include "config/entities/names.h"
#include "content/loading/resource_loader.h"
#include "content/sound/sound.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/object_template.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/ui_utils.h"
#include "model/profile/player_env.h"
#include "records/config/entity.h"
#include "screens/home/buildings/panel/canvas_context_base.h"
#include "session/session.h"
#include "sim/home/edit_mode.h"
#include "sim/home/editor/world_editor.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/entity_selectable.h"
#include "sim/world/tile_world.h"
#include "ui/dialogs/root_ui.h"
#include "ui/visibility/fading.h"
#include "view/anchors/spot_light_ui.h"
#include "view/cameras/iso_camera.h"
#include "view/highlights/world_highlights.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

constexpr float kFadeOutSeconds = 0.25f;
constexpr float kPanSeconds = 1.5f;
constexpr Vector2 kOffsetFromMiddle{100, 0};  // [pixels] clear of the menu

// The handle is emptied before the teardown, so a second call does nothing. The listeners go
// first, so that an End() on the dying panel can't reach the menu any more.
void Discard(Handle<CanvasContextBase>& panel) {
  if (CanvasContextBase* gone = std::exchange(panel, nullptr)) {
    gone->ended.Clear();
    gone->SetActive(false);  // it takes no room while it waits for its end
    gone->Object().Destroy();
  }
}

}  // namespace

void CanvasContextMenu::Declare(Settings& settings) {
  WorldDependent::Declare(settings);
  settings.Require("container", container_);
  settings.Require("itemNameLabel", itemNameLabel_);
  settings.Require("itemLevelLabel", itemLevelLabel_);
  settings.Require("subContextHolder", subContextHolder_);
  settings.Add("moveButton", moveButton_);
  settings.Add("moveHelpLabel", moveHelpLabel_);
  settings.Add("buildMoreButton", buildMoreButton_);
  settings.Add("spotlightPrefab", spotlightPrefab_);
  settings.Add("fadeInSeconds", fadeInSeconds_);
  settings.Action("MoveClicked", this, &CanvasContextMenu::MoveClicked);
  settings.Action("BuildMoreClicked", this, &CanvasContextMenu::BuildMoreClicked);
  settings.Action("BackClicked", this, &CanvasContextMenu::BackClicked);
}

WorldEditor* CanvasContextMenu::Editor() {
  return World() ? World()->FindComponent<WorldEditor>() : nullptr;
}

IsoCamera* CanvasContextMenu::WorldCamera() const {
  return View() ? View()->camera.Get() : nullptr;
}

bool CanvasContextMenu::IsSubContextOpen() const {
  return overlay_ || (panel_ && panel_->Object().IsActiveInHierarchy());
}

// ---- Following the selection ----

void CanvasContextMenu::OnCreated() {
  WorldEditor* editor = Editor();
  if (!editor) return SetEnabled(false);
  spotlight_ = RootUI::AddPrefab<SpotLightUI>(spotlightPrefab_);
  // Several changes within a frame lead to a single look at the selection. Those made in edit mode
  // are ignored, and the |= keeps a request that is already waiting.
  Listen(editor->Selection().changed,
         [this, editor] { selectionInvalidated_ |= !editor->Mode().Active(); });
  Listen(editor->Mode().changed, [this](bool editing) {
    if (!editing) return;
    // A request from just before the editing must not be followed any more, as the menu closes
    // here anyway.
    selectionInvalidated_ = false;
    CloseInstantly();
    if (IsoCamera* camera = WorldCamera()) camera->KillTweenAnimations();
  });
  Listen(World()->ending, [this] { SetEnabled(false); });
}

void CanvasContextMenu::OnFrame() {
  constexpr int32_t kFramesWithoutSlowLoads = 2;
  // The flag is cleared before the selection is followed, so a change raised meanwhile is kept for
  // the next frame. Close() causes one by clearing the selection; that next look finds null on
  // both sides and returns.
  if (std::exchange(selectionInvalidated_, false)) FollowSelection();
  if (signs_ && View()) signs_->MakeRoomFor(*entity_);
  const Widget* body = container_->Get<Widget>();
  // The block is renewed in each frame of the fade-in and runs out by itself soon after the menu
  // is opaque.
  if (opened_ && body && body->Alpha() < 1) {
    Service<ResourceLoader>().BlockSlowLoads(kFramesWithoutSlowLoads);
  }
}

// It ends a fade-out too, which would go on when the menu is back.
void CanvasContextMenu::OnDisabled() {
  CloseInstantly();
  // SetOpened() returns early for a menu that is already closed, so the fade-out has to be cut
  // short here.
  SetActiveFading(*container_, false, 0);
}

void CanvasContextMenu::OnDestroyed() {
  if (spotlight_) spotlight_->Object().Destroy();
}

void CanvasContextMenu::FollowSelection() {
  WorldEditor* editor = Editor();
  TileEntity* selected = editor && !editor->Mode().Active() ? editor->Selection().Only() : nullptr;
  if (selected && selected->IsRemoved()) selected = nullptr;
  if (selected == entity_) return;
  if (selected) return Open(*selected);
  Service<Sound>().PostEvent("building_deselect");
  Close();
}

void CanvasContextMenu::SetCurrentEntity(TileEntity* entity) {
  entity_ = entity;
  // The listeners of the previous building go before anything else, because redraw uses entity_
  // without a check for null.
  onWork_ = {};
  if (!entity) return;
  const auto redraw = [this](const config::BuildingTemplate*) {
    if (!entity_->IsRemoved()) DrawSelection();
  };
  onWork_[0] = entity->Building()->workStarted.Subscribe(redraw);
  onWork_[1] = entity->Building()->workFinished.Subscribe(redraw);
}

// ---- Opening and closing ----

void CanvasContextMenu::Open(TileEntity& entity) {
  SetCurrentEntity(&entity);
  // This has to come before SetOpened(): PanTo() reads opened_ to tell a switch between two
  // buildings from a fresh opening.
  PanTo(entity);
  if (entity.Building()->IsRemovableObstacle()) {
    // The menu may still be open for the building selected before, so it fades out while the
    // obstacle gets its overlay.
    SetOpened(false, kFadeOutSeconds);
    return DrawSelection();
  }

  Discard(overlay_);
  signs_.emplace();
  SetOpened(true, fadeInSeconds_);
  if (spotlight_) spotlight_->Track(entity.ViewPosition());
  DrawSelection();
  const bool movable = entity.Selectable() && entity.Selectable()->Movable();
  SceneObjectUtils::SetActiveIfExists(moveButton_, movable);
  SceneObjectUtils::SetActiveIfExists(moveHelpLabel_, movable);
  SceneObjectUtils::SetActiveIfExists(buildMoreButton_, Editor()->CanBuildMore());
}

void CanvasContextMenu::Close() {
  if (WorldEditor* editor = Editor()) editor->Selection().ClearSelection();
  DoClose(kFadeOutSeconds);
}

void CanvasContextMenu::DoClose(float fadeSeconds) {
  // The entity is cleared first, so listeners of openStateChanged already find CurrentEntity()
  // null. The pan back needs the old opened_ and so comes before SetOpened(). With a fade of 0 the
  // camera stays where it is.
  SetCurrentEntity(nullptr);
  if (opened_ && fadeSeconds > 0) PanBack();
  SetOpened(false, fadeSeconds);
  Discard(overlay_);
}

void CanvasContextMenu::SetOpened(bool opened, float fadeSeconds) {
  if (!opened) signs_.reset();
  // The event is raised only on a real change; closing a closed menu is silent.
  if (std::exchange(opened_, opened) == opened) return;
  SetActiveFading(*container_, opened, fadeSeconds);
  if (spotlight_) {
    // The spotlight fades out at its own pace even when the menu closes instantly.
    SetActiveFading(spotlight_->Object(), opened, opened ? fadeSeconds : kFadeOutSeconds);
  }
  openStateChanged.Raise(opened);
}

void CanvasContextMenu::PanTo(const TileEntity& entity) {
  IsoCamera* camera = WorldCamera();
  if (!camera) return;
  if (opened_) {
    // A switch from one building to another keeps viewBefore_, so closing leads back to the view
    // from before the first of them.
    camera->KillTweenAnimations();
  } else if (!std::exchange(goesBack_, false) || !camera->IsPanning()) {
    viewBefore_ = WorldHighlights::TakeViewBefore(entity.Id()).value_or(camera->GetCurrentPan());
    movedByPlayer_ = false;
    onMovedByPlayer_ = camera->movedByPlayer.Subscribe([this] { movedByPlayer_ = true; });
  }
  const Vector3 place = entity.ViewPosition();
  camera->SoftPanToPositionWithScreenOffset({place.x, place.z}, kOffsetFromMiddle, kPanSeconds);
}

// Or the base would end up in a corner after a few buildings. Who has moved the view himself keeps
// it.
void CanvasContextMenu::PanBack() {
  IsoCamera* camera = WorldCamera();
  if (!camera || movedByPlayer_) return;
  camera->SoftPanToPosition(viewBefore_, kPanSeconds);
  goesBack_ = true;
}

// ---- The building's panel ----

void CanvasContextMenu::DrawSelection() {
  const QueryEnv env = GetQueryEnv(User());
  const config::BuildingTemplate& building = entity_->Building()->Template();
  const bool hasLevel = !entity_->Building()->BeingBuilt();
  const config::BuildingInfoTemplate* info = FindInfoTemplate(env, GetBuildingType(building));
  const ObjectTemplate* panel =
      info ? Service<ResourceLoader>().Load<ObjectTemplate>(info->infoPrefab()) : nullptr;
  if (entity_->Building()->IsRemovableObstacle()) return ShowAsOverlay(panel);

  itemNameLabel_->SetText(GetName(env, &building));
  itemLevelLabel_->SetText(hasLevel ? GetLevelString(env, building.level) : "");
  ShowInMenu(panel);
}

void CanvasContextMenu::ShowInMenu(const ObjectTemplate* panel) {
  // Buildings that share a template keep the panel and only populate it again. Another template,
  // or none, drops it.
  if (panel != panelTemplate_.Get()) Discard(panel_);
  panelTemplate_ = panel;
  // A template without a CanvasContextBase at its root is passed over, and the menu then shows no
  // panel.
  if (!panel_ && panel && panel->Root().Get<CanvasContextBase>()) {
    panel_ = UIUtils::AddChild(*subContextHolder_, *panel).Get<CanvasContextBase>();
    panel_->ended.Add(*this, [this] { OnPanelEnded(); });
  }
  if (panel_) panel_->Populate(*entity_);
}

void CanvasContextMenu::ShowAsOverlay(const ObjectTemplate* panel) {
  if (!overlay_ && View()) overlay_ = View()->AddOverlayUiPrefab<CanvasContextBase>(panel);
  if (!overlay_) return;
  // An overlay is used again when work starts or ends and when another obstacle follows, so Reset
  // takes the place of Add; otherwise the handlers would pile up.
  overlay_->ended.Reset(*this, [this] { OnPanelEnded(); });
  overlay_->Track(*entity_);
  overlay_->Populate(*entity_);
}

void CanvasContextMenu::OnPanelEnded() {
  Discard(panel_);
  // CloseInstantly() does not pan, so the way back starts here, while opened_ still tells that
  // there was a menu.
  if (opened_) PanBack();
  CloseInstantly();
  if (WorldEditor* editor = Editor()) editor->Selection().ClearSelection();
}

// ---- The buttons, which can still be hit while they fade ----

void CanvasContextMenu::MoveClicked() {
  if (opened_) Editor()->StartEditMode(entity_);
}

void CanvasContextMenu::BuildMoreClicked() {
  if (opened_) Editor()->BuildMore();
}

void CanvasContextMenu::BackClicked() {
  // The panel may use the click to go back a page of its own. Only if it does not, or if there is
  // none, does the menu close.
  if (opened_ && !(panel_ && panel_->TryGoBack())) Close();
}

REGISTER_COMPONENT(CanvasContextMenu);

}  // namespace vorn
