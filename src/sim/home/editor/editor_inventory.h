// Takes buildings off the grid for a while, and puts them back. What it holds is in
// EditMode::InventoryItems. A building comes back as a new entity with its old id and state.
#pragma once

#include <vector>

#include "foundation/math/vector3.h"
#include "records/forward.h"
#include "sim/world/space/tile_position.h"

namespace vorn {

class BuildingMover;
class BuildingSelection;
class EditJournal;
class EditMode;
class TileEntity;

class EditorInventory {
 public:
  EditorInventory(EditMode& editMode, BuildingSelection& selection, EditJournal& journal,
                  BuildingMover& mover)
      : editMode_(editMode), selection_(selection), journal_(journal), mover_(mover) {}

  static bool CanMoveToInventory(const TileEntity* entity);
  bool CanMoveSelectionToInventory() const;

  // Both leave those that can't go, and clear the selection. Not during a tick.
  void MoveSelectionToInventory();
  void MoveAllToInventory();

  // The last one of that template goes to the free place nearest to the point, and is selected.
  // `forDrag`: it is then dragged, right under the point. Null without one, or without room.
  TileEntity* PlaceInventoryBuildingOnCanvas(const config::BuildingTemplate& building,
                                             Vector3 groundPosition, bool forDrag);
  // Each as near as may be to where it was taken. False when some find no room, and stay.
  bool PlaceAll();

 private:
  void Take(std::vector<TileEntity*> buildings);
  TileEntity* Place(const config::LayoutEntity& item, TilePosition around);

  EditMode& editMode_;
  BuildingSelection& selection_;
  EditJournal& journal_;
  BuildingMover& mover_;
};

}  // namespace vorn
