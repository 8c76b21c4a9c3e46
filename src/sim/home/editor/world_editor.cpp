// Modes, and the beginning and end of an edit. What costs something is in editor_purchases.cpp.
#include "sim/home/editor/world_editor.h"

#include <utility>

#include "model/context/analytics.h"
#include "records/net/model.h"
#include "sim/home/edit_mode.h"
#include "sim/home/editor/auto_multi_selector.h"
#include "sim/host/home_actions.h"
#include "sim/host/world_host.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/entity_selectable.h"
#include "sim/world/entity/entity_owner.h"

namespace vorn {

// The mover and the inventory keep references to the members before them, so the order of
// declaration in the class matters.
WorldEditor::WorldEditor(EditMode& editMode)
    : editMode_(editMode),
      journal_(editMode.World()),
      mover_(editMode, selection_, journal_),
      inventory_(editMode, selection_, journal_, mover_) {}

void WorldEditor::InitialEntitiesPopulated() {
  onBuildingFinished_ = World().DefensiveOwner()->ownedBuildingFinished.Subscribe(
      [this](const EntityBuilding& building) { mover_.FollowUpgrade(building.Entity()); });
}

// ---- Selecting ----

bool WorldEditor::Reselect(TileEntity* entity) {
  if (!selection_.IsSelected(entity)) return false;
  if (entity->Selectable()->IsValid()) return SelectWallLine(*entity);
  // Only a floating building that is selected alone lifts the one under it. The result stays
  // false, as no line was selected.
  if (selection_.Only()) mover_.LiftBuildingUnder(*entity);
  return false;
}

bool WorldEditor::SelectWallLine(TileEntity& anchor) {
  // AutoMultiSelector gets only the selection, so the tapped wall is brought to the front first.
  selection_.MakeAnchor(anchor);
  const std::vector<TileEntity*> walls = AutoMultiSelector::Next(selection_);
  if (walls.empty()) return false;
  multiSelectMode_ = true;  // so their views take them for one of many
  // Append raises nothing, so handlers of `changed` see the whole line at once.
  for (TileEntity* wall : walls) selection_.Append(wall);
  multiSelectMode_ = false;
  selection_.changed.Raise();
  return true;
}

void WorldEditor::SetMultiSelectMode(bool on) {
  on = on && !placingEntity_;
  // exchange gives the old value, so the event is raised only on a real change.
  if (std::exchange(multiSelectMode_, on) != on) multiselectModeChanged.Raise(on);
  if (on) TrackEvent(World().Host().Context(), "edit.multistart");
}

void WorldEditor::SetShowEditModeInfo(bool show) {
  if (std::exchange(showEditModeInfo_, show) != show) showEditModeInfoChanged.Raise(show);
}

// ---- An edit ----

void WorldEditor::StartEditMode(TileEntity* target) {
  // Repeated calls must not reach the lines below, which would clear the journal in the middle of
  // an edit.
  if (editMode_.Active()) return;
  SetShowEditModeInfo(false);
  journal_.Clear();
  editMode_.SetActive(true);
  editModeStarted.Raise(target);
  TrackEvent(World().Host().Context(), "edit.start");
}

bool WorldEditor::CanCommitEditMode() const {
  return editMode_.Active() && mover_.InvalidItems().empty() && editMode_.InventoryItems().empty();
}

void WorldEditor::CommitEditMode() {
  // Ends the drag before the check, for the building may be left floating by it, and then there is
  // no commit.
  mover_.StopMoving();
  if (!CanCommitEditMode()) return;
  // The moves go first, since the new building may be bought on tiles that one of them has freed.
  TryCommitMovements();
  TryCommitPlacement();
  EndEditMode();
}

bool WorldEditor::AutoResolveAndCommit() {
  mover_.StopMoving();
  const bool resolved = mover_.AutoResolve();
  inventory_.PlaceAll();
  CommitEditMode();  // it buys last, for the builders' pads may have been put aside
  // Speaks only of the floating ones. If all of them landed but the inventory is not empty, this
  // is true although the commit did nothing and the edit goes on.
  return resolved;
}

bool WorldEditor::CancelEditMode() {
  mover_.StopMoving();
  CancelPlacement();
  if (!editMode_.Active()) return true;
  // The revert puts down whatever stands in the world, so nothing is to be listed as floating any
  // more.
  mover_.ForgetAll();
  journal_.Revert();  // which makes room for what is put aside
  if (!inventory_.PlaceAll()) return false;
  // The first revert couldn't reach what was in the inventory. Those buildings stand again now,
  // perhaps not where they began, and this one brings them to their start.
  journal_.Revert();
  // Has something to send only where moves were reported during the edit, as BuildMore does; the
  // server then hears of the way back.
  TryCommitMovements();
  EndEditMode();
  return true;
}

void WorldEditor::TryCommitMovements() {
  // Taking the moves marks them as reported, so they have to be sent here; a second call would not
  // yield them again.
  const std::vector<model::MoveBuildingTO> moves = journal_.TakeMoves();
  if (!moves.empty()) World().Host().Home().MoveBuildings(moves);
}

void WorldEditor::EndEditMode() {
  journal_.Clear();
  selection_.ClearSelection();
  SetShowEditModeInfo(false);
  // Comes last, so that whoever is told of the end finds the journal and the selection empty.
  editMode_.SetActive(false);
}

}  // namespace vorn
