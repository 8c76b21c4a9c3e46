#include "screens/home/edit/building_touch.h"

#include <utility>

#include "content/sound/sound.h"
#include "engine/input/input.h"
#include "engine/templates/settings.h"
#include "screens/home/edit/building_picker.h"
#include "screens/home/edit/touch_timer_ring.h"
#include "screens/shared/hud/world_tap.h"
#include "sim/battle/triggers/world_triggers.h"
#include "sim/home/edit_mode.h"
#include "sim/home/editor/world_editor.h"
#include "sim/world/buildings/entity_selectable.h"
#include "sim/world/entity/entity_interactable.h"
#include "ui/dialogs/root_ui.h"
#include "view/cameras/iso_camera.h"
#include "view/grids/world_grid.h"
#include "view/highlights/world_highlights.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

constexpr float kSlackOnBuildingPixels = 30;
constexpr float kLongestSecondTapSeconds = 0.5f;

bool IsOverInterface() {
  return RootUI::IsTouchBlockedByUI(/*ignorePassThrough=*/false);
}

// What takes its own taps may still leave the drags to the world.
bool MayDragFromHere() {
  return !RootUI::IsTouchBlockedByUI(/*ignorePassThrough=*/true);
}

bool HasSecondFinger() {
  return Service<Input>().Touches().size() > 1;
}

float PointerTravelFrom(Vector2 start) {
  return Distance(start, Service<Input>().PointerPosition());
}

void SendSelectSound(const TileEntity& building) {
  Service<Sound>().PostPrefixed(GetSoundKey(&building.Template()), "_select");
}

// Whether it had something to finish or to hand over.
bool TakesPress(const TileEntity& building) {
  for (EntityComponent* component : building.Components()) {
    auto* interactable = dynamic_cast<EntityInteractable*>(component);
    if (interactable && interactable->PressedOnCanvasView()) return true;
  }
  return false;
}

}  // namespace

void BuildingTouch::Declare(Settings& settings) {
  EditorDependent::Declare(settings);
  settings.Require("touchRing", touchRing_);
  settings.Require("multiSelectColor", multiSelectColor_);
  settings.Add("touchToEditModeDelay", touchToEditModeDelay_);
  settings.Add("selectable", selectable);
}

void BuildingTouch::OnCreated() {
  editor_ = FindEditor();
  if (!editor_) return SetEnabled(false);
  View()->camera->isDraggableHandle = [self = Handle(this)] {
    return self && self->IsActiveAndEnabled() ? self->IsCameraDraggable() : MayDragFromHere();
  };
  Listen(editor_->Mode().changed, [this](bool) {
    if (editor_->MultiSelectMode()) EndMultiSelectMode();
  });
}

// Behind a dialog it doesn't see the finger leave.
void BuildingTouch::OnDisabled() {
  if (std::exchange(press_, std::nullopt)) touchRing_->CancelFilling();
}

// The camera may ask before this frame's turn has come here.
bool BuildingTouch::IsCameraDraggable() {
  ReadInput();
  return !editor_->Mover().Moving() && !editor_->MultiSelectMode() && MayDragFromHere();
}

void BuildingTouch::ReadInput() {
  const int64_t frame = SceneClock().FrameNumber();
  if (std::exchange(readInFrame_, frame) == frame) return;
  if (press_ && press_->building && press_->building->IsRemoved()) press_->building = nullptr;

  const Input& input = Service<Input>();
  if (input.PointerDown() && selectable && !editor_->selectionBlocked) {
    if (!IsOverInterface()) BeginPress();
  } else if (input.PointerHeld()) {
    ContinuePress();
  }
  if (input.PointerUp()) EndPress();
}

Vector3 BuildingTouch::GetGroundPositionOfMouse() const {
  return View()->GetGroundPointFromScreen(Service<Input>().PointerPosition());
}

// ---- The finger comes down ----

void BuildingTouch::BeginPress() {
  const Vector2 pointer = Service<Input>().PointerPosition();
  TileEntity* building = GetBuildingAtPixel(*editor_, pointer);
  press_ = {pointer, building};
  editor_->Mover().StopMoving();

  if (editor_->MultiSelectMode()) return View()->camera->StopDragging();
  if (!building) return;
  if (!editor_->Mode().Active()) return OfferPress(*building);
  pressedBuildingInEditMode.Raise();
  if (editor_->Selection().IsSelected(building)) {
    editor_->Mover().StartMoving(GetGroundPositionOfMouse());
  }
}

void BuildingTouch::OfferPress(TileEntity& building) {
  const int32_t id = building.Id();  // an upgrade that is finished puts another in its place
  if (TakesPress(building)) {
    if (press_) press_->building = nullptr;  // a dialog may have ended the press
    WorldHighlights::PanBackFrom(id);
  } else if (building.Selectable()->Movable()) {
    touchRing_->StartFilling(building.ViewPosition(), touchToEditModeDelay_);
  }
}

// ---- It stays ----

// A building that comes out of the inventory is dragged by a press that began on the interface.
void BuildingTouch::ContinuePress() {
  if (press_) {
    press_->seconds += SceneClock().DeltaTime();
    press_->hasLeftItsStart |= PointerTravelFrom(press_->start) >= WorldTap::kSlackPixels;
  }
  if (!editor_->Mode().Active()) {
    if (press_ && press_->building) ContinueLongPress();
  } else if (editor_->MultiSelectMode()) {
    if (press_) UpdateMultiSelect();
  } else if (!HasSecondFinger()) {
    // As an edit begins, the camera may turn under the resting finger.
    if (!press_ || press_->hasLeftItsStart) {
      editor_->Mover().UpdateMoving(GetGroundPositionOfMouse());
    }
    if (editor_->Mover().Moving()) ScrollAtTheEdge();
  }
}

// After a pause, or what is quickly dropped there would land elsewhere.
void BuildingTouch::ScrollAtTheEdge() {
  constexpr float kPauseSeconds = 0.4f;
  const Vector2 pointer = Service<Input>().PointerPosition();
  const bool hasLeftItsStart = press_ ? press_->hasLeftItsStart : !IsOverInterface();
  const bool waits = hasLeftItsStart && IsoCamera::IsAtEdge(pointer);
  secondsAtEdge_ = waits ? secondsAtEdge_ + SceneClock().DeltaTime() : 0;
  if (secondsAtEdge_ > kPauseSeconds) View()->camera->ConsiderScrolling(pointer);
}

void BuildingTouch::ContinueLongPress() {
  TileEntity& building = *press_->building;
  if (press_->hasLeftItsStart || HasSecondFinger()) {
    touchRing_->CancelFilling();
    press_->building = nullptr;
  } else if (press_->seconds >= touchToEditModeDelay_ && building.Selectable()->Movable()) {
    touchRing_->FinishedFilling();
    editor_->StartEditMode();
    editor_->Selection().Select(&building);
    editor_->Mover().StartMoving(GetGroundPositionOfMouse());
    SendSelectSound(building);
  }
}

void BuildingTouch::UpdateMultiSelect() {
  const TileArea area =
      AreaBetween(View()->GetGroundPointFromScreen(press_->start), GetGroundPositionOfMouse());
  if (View()->grid) View()->grid->SetGridColor(area, multiSelectColor_);
  editor_->Selection().SetSelections(GetMovableBuildingsIn(*editor_, area));
}

// ---- It leaves ----

void BuildingTouch::EndPress() {
  const std::optional<Press> press = std::exchange(press_, std::nullopt);
  secondsAtEdge_ = 0;
  touchRing_->CancelFilling();
  if (editor_->MultiSelectMode()) {
    EndMultiSelectMode();
  } else if (editor_->Mover().Moving()) {
    Drop(press.value_or(Press()));
  } else if (press && !IsOverInterface()) {
    Tap(*press);
  }
}

void BuildingTouch::Drop(const Press& press) {
  if (editor_->Mover().IsMovingValid()) Service<Sound>().PostEvent("building_moved");
  const bool stayed = press.building && !press.building->Selectable()->moved;
  editor_->Mover().StopMoving();
  if (stayed && press.seconds < kLongestSecondTapSeconds) editor_->Reselect(press.building);
}

void BuildingTouch::Tap(const Press& press) {
  BuildingSelection& selection = editor_->Selection();
  const float travel = PointerTravelFrom(press.start);
  if (!press.building) {
    if (travel < WorldTap::kSlackPixels) selection.ClearSelection();
    return;
  }
  if (travel >= kSlackOnBuildingPixels || HasSecondFinger()) return;

  const Input& input = Service<Input>();
  if (input.KeyHeld("Left Shift") || input.KeyHeld("Right Shift")) {
    selection.AddSelection(press.building);
  } else if (selection.IsSelected(press.building)) {
    return selection.RemoveSelection(press.building);
  } else if (selection.Select(press.building)) {
    press.building->World().Triggers().TriggerSelectedEvent(press.building->Selectable());
  }
  SendSelectSound(*press.building);
}

void BuildingTouch::EndMultiSelectMode() {
  editor_->SetMultiSelectMode(false);
  if (View() && View()->grid) View()->grid->ClearGrid();
}

REGISTER_COMPONENT(BuildingTouch);

}  // namespace vorn
