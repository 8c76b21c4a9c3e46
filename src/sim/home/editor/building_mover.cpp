/*
 * Moves buildings of the home base by dragging, turning, swapping and lifting them. A move goes
 * from StartMoving through UpdateMoving to StopMoving, and Rotate uses the same path with offsets
 * of its own. A building that ends where it doesn't fit gives up its tiles and waits in
 * invalidItems_ until Land takes it out. That is tried again whenever a dragged building lands, or
 * on demand by AutoResolve.
 */
#include "sim/home/editor/building_mover.h"

#include <algorithm>
#include <utility>

#include "foundation/collections/lists.h"
#include "sim/home/edit_mode.h"
#include "sim/home/editor/building_selection.h"
#include "sim/home/editor/edit_journal.h"
#include "sim/world/buildings/entity_selectable.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/space/placement.h"
#include "sim/world/space/tile_map.h"

namespace vorn {
namespace {

// Of the rectangle around them, to whole tiles.
Vector3 FindPivot(const std::vector<TileEntity*>& buildings) {
  // The list must not be empty. Buildings of 3x3 at corner (2, 2) and 2x2 at corner (10, 4) span
  // (2, 2) to (12, 6), so the pivot is (7, 4).
  Vector2 low = ToVector2(buildings.front()->CenterPosition());
  Vector2 high = low + Vector2{1, 1};
  for (const TileEntity* building : buildings) {
    const Vector2 corner = ToVector2(building->Position().TopLeft());
    const TileSize size = GetSize(building->Template());
    const Vector2 farCorner = corner + TilePosition{size.width, size.height}.ToVector2();
    low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
    high = {std::max(high.x, farCorner.x), std::max(high.y, farCorner.y)};
  }
  return RoundToTile(ToVector3((low + high) * 0.5f));
}

// Null unless there is just one, and it can be moved.
TileEntity* FindOnlyBuildingUnder(const TileEntity& floating) {
  const TilePosition corner = floating.Position().Tile();
  const TileSize size = GetSize(floating.Template());
  TileEntity* found = nullptr;
  const bool isOnly = floating.World().Tiles().ForEachTileContainerInArea(
      {corner.x, corner.y, corner.x + size.width - 1, corner.y + size.height - 1},
      [&](const TileContainer& tile) {
        if (!tile.HasPlacedBuilding()) return true;
        // A second building or one that can't be moved ends the search with false. If all tiles
        // are free, the search succeeds but found is still null.
        const TileEntity* before = std::exchange(found, tile.GetBuilding());
        return found->Selectable()->Movable() && (!before || before == found);
      });
  return isOnly ? found : nullptr;
}

}  // namespace

// ---- A drag ----

void BuildingMover::StartMoving(Vector3 groundPosition) {
  if (moving_) return;
  selection_.DropRemoved();
  // A copy, since the loop takes entries out of the selection.
  for (TileEntity* building : std::vector(selection_.Selections())) {
    if (!building->Selectable()->Movable()) selection_.RemoveSelection(building);
  }

  moving_ = true;
  dragged_ = selection_.Selections();
  startedMovingPosition_ = groundPosition;
  lastMoveDelta_ = {};
  for (TileEntity* building : std::vector(dragged_)) {
    journal_.NoteStart(*building);
    building->Selectable()->StartMoving();
    const EntityPosition& position = building->Position();
    Vector3& start = building->Selectable()->positionBeforeMove;
    // Puts the start on whole tiles by its top left corner, so that adding whole-tile deltas keeps
    // the building on the grid.
    start = position.GetCenterPositionFromTopLeft(RoundToTile(position.GetTopLeftFrom(start)));
  }
  editMode_.movingChanged.Raise();
}

void BuildingMover::UpdateMoving(Vector3 groundPosition) {
  if (!moving_) return;
  // Measured from the start of the drag, not from the last update, so that fractions aren't lost:
  // three steps of 0.4 tiles come to 1.2 before rounding.
  const Vector3 delta = RoundToTile(groundPosition - startedMovingPosition_);
  for (TileEntity* building : std::vector(dragged_)) building->Selectable()->UpdateMoving(delta);
  if (std::exchange(lastMoveDelta_, delta) != delta) movingTileChanged.Raise();
}

void BuildingMover::StopMoving() {
  if (!moving_) return;
  // Asked first, because a dragged building that lies on another would otherwise be left floating.
  if (TileEntity* other = GetSpotSwappableEntity()) {
    Swap(*dragged_.front(), *other);
  } else {
    for (TileEntity* building : std::vector(dragged_)) {
      if (building->Selectable()->IsValid()) {
        Land(*building);
        // The landing may have freed tiles that a floating building needs, such as one of the same
        // group that came earlier in this loop.
        TryPlaceInvalids();
      } else {
        Float(*building);
      }
    }
  }
  moving_ = false;
  dragged_.clear();
  editMode_.movingChanged.Raise();
}

bool BuildingMover::IsMovingValid() const {
  // With nothing selected this is true.
  return std::ranges::all_of(selection_.Selections(), [](const TileEntity* building) {
    return building->Selectable()->IsValid();
  });
}

TileEntity* BuildingMover::GetSpotSwappableEntity() const {
  if (dragged_.size() != 1) return nullptr;
  const TileEntity& dragged = *dragged_.front();
  const EntityPosition& position = dragged.Position();
  const TileContainer* tile = dragged.World().Tiles().Get(position.TopLeft());
  if (!tile || !tile->HasPlacedBuilding() || tile->GetBuilding() == &dragged) return nullptr;

  TileEntity& other = *tile->GetBuilding();
  const TileSize size = GetSize(other.Template());
  const bool coversIt = ToVector2(other.CenterPosition()) == ToVector2(position.Center()) &&
                        size.width == position.TileWidth() && size.height == position.TileHeight();
  const bool maySwap = &other.Owner() == &dragged.Owner() && other.Selectable()->Movable() &&
                       size.width > 1 && !other.IsWall() && !dragged.IsWall();
  if (!coversIt || !maySwap) return nullptr;

  // The other building must fit where the drag began. Truncating loses nothing, as StartMoving has
  // put that corner on a whole tile.
  const Vector3 vacated = position.GetTopLeftFrom(dragged.Selectable()->positionBeforeMove);
  return CanPlaceBuildingAt(other.World(), TilePosition::Truncated(vacated), size) ? &other
                                                                                   : nullptr;
}

void BuildingMover::Swap(TileEntity& dragged, TileEntity& other) {
  journal_.NoteStart(other);
  // The other one leaves first, so that its tiles are free when the dragged one lands.
  other.Position().SetCenterPosition(dragged.Selectable()->positionBeforeMove);
  Land(dragged);
  movingTileChanged.Raise();
}

// ---- Turning ----

bool BuildingMover::CanRotate() const {
  return selection_.Selections().size() > 2;
}

// Only their places turn: each keeps its width and height.
void BuildingMover::Rotate(float sense) {
  if (!CanRotate()) return;
  // StartMoving does nothing during a move, so a drag in progress has to end first.
  StopMoving();
  const Vector3 pivot = FindPivot(selection_.Selections());
  StartMoving(pivot);
  for (TileEntity* building : std::vector(dragged_)) {
    const Vector3 arm = building->Selectable()->positionBeforeMove - pivot;
    // A quarter turn, given as the offset from the start. With sense 1 an arm of (3, 1) becomes
    // (-1, 3), an offset of (-4, 2); -1 turns the other way. Other values would also stretch the
    // arm.
    building->Selectable()->UpdateMoving(Vector3{-arm.y, arm.x, 0} * sense - arm);
  }
  movingTileChanged.Raise();
  StopMoving();
}

// ---- Floating buildings ----

void BuildingMover::Land(TileEntity& building) {
  RemoveFirst(invalidItems_, &building);
  building.Selectable()->FinishMoving();
}

void BuildingMover::Float(TileEntity& building) {
  building.Position().GiveUpTiles();
  // Listed once at most, so that Land can remove it for good with RemoveFirst.
  if (!Contains(invalidItems_, &building)) invalidItems_.push_back(&building);
}

void BuildingMover::TryPlaceInvalids() {
  // The latest to float goes first. It runs over a copy because Land shortens the list, and checks
  // each just before landing it, since the one before may have taken its place.
  for (TileEntity* building : std::vector(invalidItems_.rbegin(), invalidItems_.rend())) {
    if (building->Selectable()->IsValid()) Land(*building);
  }
}

void BuildingMover::LiftBuildingUnder(TileEntity& floating) {
  if (!floating.Position().IsCenterPositionWithinTileBounds(floating.CenterPosition())) return;
  TileEntity* under = FindOnlyBuildingUnder(floating);
  if (!under) return;
  journal_.NoteStart(*under);
  under->Selectable()->StartMoving();
  // The lower building has to give up its tiles before the floating one lands on them. It is then
  // the selected one, ready for the next drag.
  Float(*under);
  Land(floating);
  selection_.SetSelections({&under, 1});
}

bool BuildingMover::AutoResolve() {
  for (TileEntity* building : std::vector(invalidItems_)) {
    if (MoveToNearestFreePlace(*building)) {
      Land(*building);
    } else {
      Logger::Warn("Auto world editor resolution failed for:", *building);
    }
  }
  movingTileChanged.Raise();
  // Buildings without a free place stay in the list and make this false; with none floating it is
  // true.
  return invalidItems_.empty();
}

// ---- When buildings come and go ----

void BuildingMover::Forget(TileEntity& building) {
  // Both lists hold bare pointers, and a floating building that is dragged again is in both.
  RemoveFirst(dragged_, &building);
  RemoveFirst(invalidItems_, &building);
}

void BuildingMover::FollowUpgrade(TileEntity& successor) {
  for (std::vector<TileEntity*>* list : {&dragged_, &invalidItems_}) {
    TileEntity** predecessor = Find(*list, [&](const TileEntity* building) {
      return building != &successor && building->Id() == successor.Id();
    });
    if (!predecessor) continue;
    // The old entity is still read here, so it must exist until this call is over. The successor
    // takes over its start, from which the offsets of a running drag are counted.
    const Vector3 start = std::exchange(*predecessor, &successor)->Selectable()->positionBeforeMove;
    successor.Position().GiveUpTiles();
    successor.Selectable()->StartMoving();
    successor.Selectable()->positionBeforeMove = start;
  }
}

}  // namespace vorn
