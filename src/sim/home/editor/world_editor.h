// The player's hand on his home base: what he has selected and, in edit mode, all that he moves,
// puts aside and places. The server hears of moves at the commit, but a purchase is real at once.
// Whether it is in edit mode, others read from the world's EditMode.
#pragma once

#include <cstdint>
#include <vector>

#include "foundation/collections/event.h"
#include "sim/home/editor/building_mover.h"
#include "sim/home/editor/building_selection.h"
#include "sim/home/editor/edit_journal.h"
#include "sim/home/editor/editor_inventory.h"
#include "sim/world/tile_world_component.h"

namespace vorn {

class WorldEditor : public TileWorldComponent {
 public:
  explicit WorldEditor(EditMode& editMode);
  void InitialEntitiesPopulated() override;
  void Tick(float) override { selection_.DropRemoved(); }

  EditMode& Mode() const { return editMode_; }
  BuildingSelection& Selection() { return selection_; }
  BuildingMover& Mover() { return mover_; }
  EditorInventory& Inventory() { return inventory_; }
  const EditJournal& Journal() const { return journal_; }

  // ---- Selecting ----
  bool selectionBlocked = false;  // while the player has a troop selected
  // A second tap. It selects the line of a wall, and gives whether there was more to select; for a
  // floating building see BuildingMover::LiftBuildingUnder.
  bool Reselect(TileEntity* entity);

  bool MultiSelectMode() const { return multiSelectMode_; }
  void SetMultiSelectMode(bool on);  // it stays off during a placement
  Event<bool> multiselectModeChanged;

  // Whether ranges and amounts of mana are shown.
  bool ShowEditModeInfo() const { return showEditModeInfo_; }
  void SetShowEditModeInfo(bool show);
  Event<bool> showEditModeInfoChanged;

  // ---- An edit. None of the ways to end it may be taken during a tick ----
  void StartEditMode(TileEntity* target = nullptr);
  // After EditMode::changed, for the camera: with the building to follow, or null for the castle.
  Event<TileEntity*> editModeStarted;

  int32_t GetNumberOfChanges() const { return journal_.CountMoved(); }
  bool CanCommitEditMode() const;  // nothing floats, and the inventory is empty
  void CommitEditMode();           // if it can
  // Finds room for what floats and what is put aside, then commits. Gives whether nothing floats.
  bool AutoResolveAndCommit();
  // Puts all back but what was bought. False when the inventory finds no room: the edit goes on.
  bool CancelEditMode();

  // ---- New buildings ----
  // Shows a placeholder, and begins an edit. The building is bought at the commit.
  void StartPlacement(const config::BuildingTemplate& building, TilePosition place);
  TileEntity* PlacingEntity() const { return placingEntity_; }

  // Buys it once its requirements are met, which may take dialogs, and selects it in edit mode.
  // Without `beginsEdit` only if that is on by then.
  void TryBuy(const config::BuildingTemplate& building, TilePosition place, bool beginsEdit = true);
  // One that was won. During an edit it is selected, and treated like one that was bought.
  void Welcome(TileEntity& building);

  // Another wall next to the selected one, which is bought first if it is being placed. The moves
  // so far are sent before.
  bool CanBuildMore() const;
  void BuildMore();
  const config::BuildingTemplate* GetBuildMoreTemplate() const;  // null without one to continue

  // The next level of several selected walls, if they share one; else null.
  const config::BuildingTemplate* GetBatchUpgradeTemplate() const;
  bool CanBatchUpgrade() const { return GetBatchUpgradeTemplate() != nullptr; }
  void PerformBatchUpgrade();

 private:
  bool SelectWallLine(TileEntity& anchor);
  void TryCommitMovements();
  void EndEditMode();

  void TryCommitPlacement();
  void CancelPlacement();
  void Buy(const config::BuildingTemplate& building, TilePosition around, bool beginsEdit);
  void UpgradeWalls(const std::vector<int32_t>& ids, const config::BuildingTemplate& target);

  EditMode& editMode_;
  BuildingSelection selection_;
  EditJournal journal_;
  BuildingMover mover_;
  EditorInventory inventory_;

  TileEntity* placingEntity_ = nullptr;
  bool multiSelectMode_ = false;
  bool showEditModeInfo_ = false;
  Subscription onBuildingFinished_;
};

}  // namespace vorn
