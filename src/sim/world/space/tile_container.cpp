/*
 * Keeps the record of one tile up to date as entities come and go, so that look-ups for paths and
 * placement have little to work out. Adding and removing an entity refresh what is derived from
 * the list: the wall flag, the building with its rim and whether it blocks, and the sole owner.
 * Lines of sight are a separate list, sorted by range, in an array from the world that is replaced
 * by a larger one when full.
 */
#include "sim/world/space/tile_container.h"

#include <algorithm>

#include "config/entities/building_tags.h"
#include "foundation/collections/lists.h"
#include "records/config/entity.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/entity/entity_position.h"

namespace vorn {
namespace {

constexpr float kEdgeOffset = 0.3f;       // [tiles] that paths keep further out on a building's rim
constexpr size_t kUsualLinesOfSight = 4;  // a tile that one defence sees is seen by several

// -1 in the first of a building's `size` columns or rows, 1 in the last.
int8_t RimSide(int32_t tile, float first, int32_t size) {
  const auto place = static_cast<float>(tile);
  // For a size of 3 from column 5, column 5 gives -1, 6 gives 0 and 7 gives 1. The comparison is
  // exact, so a building that doesn't start on a whole coordinate has no rim here.
  if (place == (first + static_cast<float>(size)) - 1) return 1;
  return place == first ? -1 : 0;
}

}  // namespace

Vector2 TileContainer::PathPoint() const {
  // Tile (4, 7) in the first column of a large building, but in neither its first nor its last
  // row, gives (4.2, 7.5) instead of (4.5, 7.5).
  const Vector2 offset = TilePosition{rimX_, rimY_}.ToVector2() * kEdgeOffset;
  return (position_.ToVector2() + offset) + Vector2{0.5f, 0.5f};
}

bool TileContainer::HasPlacedBuilding() const {
  // A building with a placement parent leaves the tile free for another, which then takes its
  // place in AddBlockEntity.
  return building_ && !building_->Building()->placementParent;
}

TileEntity* TileContainer::FindStandingWall() const {
  for (TileEntity* entity : entities_) {
    // A wall can be marked as removed while still listed, so the flag alone doesn't prove that one
    // stands.
    if (entity->IsWall() && !entity->IsRemoved()) return entity;
  }
  return nullptr;
}

TileEntity* TileContainer::GetWallOrBuildingOrObstacle() const {
  if (TileEntity* wall = GetWallSegment()) return wall;
  return building_ ? building_ : obstacle_;
}

TileEntity* TileContainer::GetNonCanvasWalkableBuilding() const {
  TileEntity* entity = GetWallOrBuildingOrObstacle();
  // Judges only the entity that ranks first; a building behind a wall isn't looked at.
  const config::BuildingTemplate* building = entity ? entity->TemplateAsBuilding() : nullptr;
  return building && !building->walkableOnCanvas ? entity : nullptr;
}

TileEntity* TileContainer::GetBlockingUnit(const TileEntity* target, Vector3 point) const {
  // The unit that came last is tried first.
  for (size_t i = entities_.size(); i-- > 0;) {
    TileEntity& unit = *entities_[i];
    if (!unit.IsUnit() || &unit == target) continue;
    // The feature belongs to the world, not to the unit, so the first candidate settles it for
    // all.
    if (unit.World().IsFeatureEnabled(ClientFeatureType::DisableUnitEffectPathfinding)) break;
    if (unit.Position().IsInRange(point, unit.Position().PhysicalRadius())) return &unit;
  }
  return nullptr;
}

void TileContainer::AddBlockEntity(TileEntity& entity) {
  // Must come before the entity joins the list, as it asks who was here already. On an empty tile
  // the newcomer's owner becomes the sole one; once owners are mixed, adding can't undo it.
  soleOwner_ = HoldsOthersThan(&entity.Owner()) ? nullptr : &entity.Owner();
  entities_.push_back(&entity);
  if (entity.IsWall()) hasWall_ = true;
  // A slave part of a wall counts for the wall flag but never becomes the tile's building.
  if (!entity.Building() || entity.IsWallSlave()) return;
  if (!HasPlacedBuilding()) SetBuildingEntity(entity);
  buildingChanged.Raise(*this);
}

void TileContainer::SetBuildingEntity(TileEntity& entity) {
  const config::BuildingTemplate& building = *entity.TemplateAsBuilding();
  const bool solid =
      building.type != config::BuildingType::Obstacle && !HasTag(&building, BuildingTags::Mine);
  // Both sides must exceed 2: a solid 3 by 3 building blocks only its middle tile, while one of 3
  // by 2 blocks all six. The entity's position must be set by now, since the rim is measured from
  // its corner.
  const bool hasRim = solid && building.width > 2 && building.height > 2;
  const Vector3 topLeft = entity.Position().TopLeft();
  building_ = &entity;
  rimX_ = hasRim ? RimSide(X(), topLeft.x, building.width) : 0;
  rimY_ = hasRim ? RimSide(Y(), topLeft.y, building.height) : 0;
  blockedByBuilding_ = solid && rimX_ == 0 && rimY_ == 0;
}

void TileContainer::FindSoleOwner() {
  // Needs at least one entity. When owners differ, the sole owner stays null.
  const EntityOwner* first = &entities_.front()->Owner();
  const auto isOfFirst = [first](const TileEntity* entity) { return &entity->Owner() == first; };
  if (std::ranges::all_of(entities_, isOfFirst)) soleOwner_ = first;
}

// The offsets of a building's rim outlast it.
void TileContainer::RemoveEntity(TileEntity& entity) {
  RemoveFirst(entities_, &entity);
  // Only a mixed tile can change here. On an emptied tile the old owner stays, which does no harm:
  // HoldsOthersThan checks for emptiness first, and the next arrival overwrites it.
  if (!soleOwner_ && !entities_.empty()) FindSoleOwner();
  if (entity.IsWall()) {
    // Another wall may still be listed, so the flag can't simply be cleared.
    hasWall_ = Find(entities_, [](const TileEntity* other) { return other->IsWall(); }) != nullptr;
  }
  if (building_ == &entity) {
    building_ = nullptr;
    blockedByBuilding_ = false;
    buildingChanged.Raise(*this);
  }
}

std::span<const TileContainer::LineOfSight> TileContainer::LinesOfSightWithin(int32_t range) const {
  const auto end =
      std::partition_point(linesOfSight_.begin(), linesOfSight_.end(),
                           [range](LineOfSight sight) { return sight.range <= range; });
  return {linesOfSight_.begin(), end};
}

bool TileContainer::IsSeenBy(const TileEntity& entity, int32_t range) const {
  const std::span<const LineOfSight> sights = LinesOfSightWithin(range);
  return Find(sights, [&](LineOfSight sight) { return sight.entity == &entity; }) != nullptr;
}

void TileContainer::SetLineOfSight(TileEntity& entity, int32_t range) {
  const size_t count = linesOfSight_.size();
  // Goes behind all entries of the same or a smaller range: 3 added to 1, 3, 6 lands at index 2.
  const size_t place = LinesOfSightWithin(range).size();
  LineOfSight* sights = linesOfSight_.data();
  // Also true at the very first entry, when there is no array yet. Room grows from 4 to 8 to 16.
  if (count == roomForLinesOfSight_) {
    roomForLinesOfSight_ = std::max(kUsualLinesOfSight, 2 * count);
    sights = entity.World().NewArray<LineOfSight>(roomForLinesOfSight_).data();
    std::ranges::copy(linesOfSight_, sights);
  }
  // Moves the tail up by one, from its end, because source and target overlap.
  std::copy_backward(sights + place, sights + count, sights + count + 1);
  sights[place] = {&entity, range};
  linesOfSight_ = {sights, count + 1};
}

void TileContainer::UnsetLineOfSight(const TileEntity& entity) {
  const auto first = std::find_if(linesOfSight_.begin(), linesOfSight_.end(),
                                  [&](LineOfSight sight) { return sight.entity == &entity; });
  if (first == linesOfSight_.end()) return;
  // Closes the gap and keeps the order; the room stays for later entries.
  linesOfSight_ = {linesOfSight_.begin(), std::copy(first + 1, linesOfSight_.end(), first)};
}

void WriteText(CharArray& out, const TileContainer& tile) {
  out.Write("TileContainer: ").WriteRaw(tile.X()).Write(", ").WriteRaw(tile.Y());
}

}  // namespace vorn
