/*
 * Handles selection and the drag of a building. StartMoving notes the start, UpdateMoving places
 * the building by its total distance from there, and FinishMoving or CancelMoving ends the drag
 * and resets the floating. Meanwhile Tick changes only the height, which UpdateMoving adds to each
 * new place so that the two don't undo each other.
 */
#include "sim/world/buildings/entity_selectable.h"

#include <algorithm>
#include <cmath>

#include "config/entities/building_tags.h"
#include "foundation/math/trigonometry.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/space/tile_map.h"

namespace vorn {
namespace {

constexpr int32_t kRestTicks = 8;
constexpr float kRiseSpeed = 4;    // [tiles/s]
constexpr float kLift = 0.4f;      // [tiles], and as much again in a slow bob
constexpr float kBobRate = 0.01f;  // [radians/tick]
constexpr float kTilesBeyondMap = 5;

// To some tiles beyond the map. The limits keep the coordinate's fraction, and so its fit on tiles.
float KeepNearMap(float coordinate, int32_t mapSize) {
  // For -7.5 on a map of 40, the fraction is 0.5 and the reach 5.5, so the result is -5.5; 50.5
  // becomes 45.5.
  const float reach = coordinate + kTilesBeyondMap - std::floor(coordinate);
  return std::max(-reach, std::min(coordinate, reach + static_cast<float>(mapSize)));
}

Vector3 AtHeight(Vector3 position, float z) {
  return {position.x, position.y, z};
}

}  // namespace

void EntitySelectable::SetSelected(bool selected) {
  if (selected == selected_) return;
  selected_ = selected;
  selectionChanged.Raise(*this, selected);
}

bool EntitySelectable::IsSelectableByAttacker() const {
  return !HasTag(&Entity().Template(), BuildingTags::NotSelectableByAttacker);
}

bool EntitySelectable::Movable() const {
  const EntityBuilding& building = *Entity().Building();
  // A hidden part of a large wall can't be dragged by itself; it follows its wall.
  return !building.placementParent && building.IsMoveable() && HasMovableTag();
}

bool EntitySelectable::HasMovableTag() const {
  return !HasTag(&Entity().Template(), BuildingTags::NotMovable);
}

void EntitySelectable::SetMoving(bool moving) {
  moving_ = moving;
  SetTicking(moving);
}

void EntitySelectable::Tick(float deltaTime) {
  if (floatingTick_ >= kRestTicks) {
    floatingHeight_ = std::clamp(floatingHeight_ + kRiseSpeed * deltaTime, 0.0f, kLift);
    // The sine starts at 0 when the rest is over, so the building doesn't jump. Once fully risen
    // it swings between 0 and 0.8 tiles, and so stays above the ground.
    const float bob = Sin(static_cast<float>(floatingTick_ - kRestTicks) * kBobRate) * kLift;
    if (const float z = floatingHeight_ + bob; z != floatingOffset_.z) {
      floatingOffset_.z = z;
      Position().SetCenterPosition(AtHeight(CenterPosition(), z));
    }
  }
  ++floatingTick_;
}

void EntitySelectable::StartMoving() {
  SetMoving(true);
  moved = false;
  // Noted before the event, so that listeners can already read it.
  positionBeforeMove = AtHeight(CenterPosition(), 0);
  startedMoving.Raise(*this);
}

void EntitySelectable::UpdateMoving(Vector3 deltaGroundPosition) {
  // Counted from the start and not from the last place, so limiting one step to the map doesn't
  // shift the later ones.
  Vector3 center = positionBeforeMove + deltaGroundPosition + floatingOffset_;
  center.x = KeepNearMap(center.x, Tiles().Width());
  center.y = KeepNearMap(center.y, Tiles().Height());
  if (NearlyEqual(center, CenterPosition())) return;

  moved = true;
  const bool valid = IsValidAt(center);
  // Tiles are given up while the building is still at its old place, and taken only once it is at
  // the new one.
  if (!valid) Position().GiveUpTiles();
  Position().SetCenterPosition(center);
  if (valid) Position().TakeUpTiles();
}

void EntitySelectable::FinishMoving() {
  StopMoving();
  moved = false;
  Position().TakeUpTiles();
  // StopMoving has cleared the floating offset, but the centre still has its height until this
  // sets it on the ground.
  Position().SetCenterPosition(AtHeight(CenterPosition(), 0));
  finishedMoving.Raise(*this, positionBeforeMove);
}

void EntitySelectable::CancelMoving() {
  StopMoving();
  positionBeforeMove.z = 0;
  Position().SetCenterPosition(positionBeforeMove);
  // After the centre is back, so that the tiles taken are those of the start.
  Position().TakeUpTiles();
  cancelledMoving.Raise(*this);
}

void EntitySelectable::StopMoving() {
  SetMoving(false);
  floatingOffset_ = {};
  floatingHeight_ = 0;
  floatingTick_ = 0;
}

bool EntitySelectable::IsValidAt(Vector3 center) const {
  const auto isTaken = [&](const TileContainer* tile) {
    // Its own tiles count as free, or a short move that overlaps the old place would be refused.
    return tile->HasPlacedBuilding() && tile->GetBuilding() != &Entity();
  };
  // The bounds are checked first, so the tiles are looked up only for a place that is wholly on
  // the map.
  return Position().IsCenterPositionWithinTileBounds(center) &&
         std::ranges::none_of(Position().TilesAroundCenterPosition(center), isTaken);
}

}  // namespace vorn
