/*
 * Turns buildings into layout records and back into entities. Taking notes the start in the
 * journal, writes the state into a record and removes the entity; placing finds room first, then
 * makes an entity with the record's id and loads the state. Both work on a copy of the list in
 * EditMode and hand it back in one piece. A drag is stopped before buildings are taken or one is
 * put on the canvas, because the mover holds pointers to entities.
 */
#include "sim/home/editor/editor_inventory.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "config/game_data.h"
#include "sim/home/edit_mode.h"
#include "sim/home/editor/building_mover.h"
#include "sim/home/editor/building_selection.h"
#include "sim/home/editor/edit_journal.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/entity_selectable.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/factories/entity_factory.h"
#include "sim/world/space/placement.h"
#include "sim/world/world_entities.h"
#include "sim/world/world_entity_owners.h"

namespace vorn {

// ---- Taking ----

bool EditorInventory::CanMoveToInventory(const TileEntity* entity) {
  const EntitySelectable* selectable = entity ? entity->Selectable() : nullptr;
  if (!selectable || !selectable->Movable() || selectable->placeholder) return false;
  // One that only a newer config than the world's has could not be made again.
  const EntityBuilding& building = *entity->Building();
  // Place dereferences the same lookup without a test, so a template that the world's data lacks
  // has to be kept out here.
  return !entity->IsRemoved() && !building.workSettled &&
         entity->World().Data().GetBuildingById(building.Template().id);
}

bool EditorInventory::CanMoveSelectionToInventory() const {
  return std::ranges::any_of(selection_.Selections(), CanMoveToInventory);
}

void EditorInventory::MoveSelectionToInventory() {
  // Puts successors in for upgraded buildings, so that the one that stands now is taken.
  selection_.DropRemoved();
  if (!selection_.Selections().empty()) Take(selection_.Selections());
}

void EditorInventory::MoveAllToInventory() {
  const std::vector<TileEntity*>& all = editMode_.World().Entities().All();
  Take({all.rbegin(), all.rend()});
}

// The list is passed by value, for ClearSelection empties the very one that
// MoveSelectionToInventory hands in.
void EditorInventory::Take(std::vector<TileEntity*> buildings) {
  mover_.StopMoving();
  selection_.ClearSelection();
  std::vector<config::LayoutEntity> items = editMode_.InventoryItems();
  for (TileEntity* building : buildings) {
    if (!CanMoveToInventory(building)) continue;
    mover_.Forget(*building);
    // The journal reads the corner and the record takes the state while the building still stands,
    // so the removal comes last.
    journal_.NoteStart(*building);
    building->PopulateToLayoutTO(items.emplace_back());
    building->RemoveImmediately();
  }
  editMode_.SetInventoryItems(std::move(items));
}

// ---- Putting back ----

TileEntity* EditorInventory::PlaceInventoryBuildingOnCanvas(
    const config::BuildingTemplate& building, Vector3 groundPosition, bool forDrag) {
  std::vector<config::LayoutEntity> items = editMode_.InventoryItems();
  const auto last =
      std::ranges::find(items.rbegin(), items.rend(), building.id, &config::LayoutEntity::entityId);
  if (last == items.rend()) return nullptr;

  mover_.StopMoving();
  const Vector3 halfSize = TilePosition{building.width, building.height}.ToVector3() * 0.5f;
  // The point is meant for the middle of the building, while places go by the corner. With 3x3
  // tiles and the point at (10.5, 10.5), the corner wanted is (9, 9).
  const TilePosition wanted = TilePosition::Truncated(RoundToTile(groundPosition - halfSize));
  TileEntity* placed = Place(*last, wanted);
  // So far only the copy of the list was read, so the inventory stays as it is when there is no
  // room.
  if (!placed) return nullptr;
  // base() of a reverse iterator is one past its element: for a match at index 2 it gives index 3,
  // and prev leads back to 2.
  items.erase(std::prev(last.base()));
  editMode_.SetInventoryItems(std::move(items));

  selection_.Select(placed);
  if (forDrag) {
    // Starts the drag as far from the point as the free place is from the wanted one, and the
    // update then takes up that distance. If (9, 9) was wanted and (12, 9) found, the drag starts
    // 3 tiles further along x, and the update brings the building back by 3, to lie under the
    // point.
    mover_.StartMoving(groundPosition + (placed->Position().Tile() - wanted).ToVector3());
    mover_.UpdateMoving(groundPosition);
  }
  return placed;
}

bool EditorInventory::PlaceAll() {
  std::vector<config::LayoutEntity> left;
  for (const config::LayoutEntity& item : std::vector(editMode_.InventoryItems())) {
    // Those that find no room are kept with their records unchanged, in the same order, for a
    // later try.
    if (!Place(item, TilePosition::Truncated({item.x, item.y, 0}))) left.push_back(item);
  }
  editMode_.SetInventoryItems(std::move(left));
  return editMode_.InventoryItems().empty();
}

TileEntity* EditorInventory::Place(const config::LayoutEntity& item, TilePosition around) {
  TileWorld& world = editMode_.World();
  const config::BuildingTemplate& building = *world.Data().GetBuildingById(item.entityId);
  const std::optional<TilePosition> place = FindFreeSpaceToFit(world, around, GetSize(building));
  if (!place) return nullptr;

  EntityOwner& owner = *world.Owners().GetOwner(item.owner);
  // With its old id, the new entity is found again by the journal's entry, so its move is counted
  // and Revert can bring it back.
  TileEntity& entity =
      world.Factory().Add(building, owner, static_cast<int32_t>(item.id), place->ToVector3());
  entity.PopulateFromLayoutTO(item);
  owner.InvalidateBuilderCounts();
  return &entity;
}

}  // namespace vorn
