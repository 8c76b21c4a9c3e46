// Place, facing and tiles. The collisions are in entity_collisions.cpp.
#include "sim/world/entity/entity_position.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "config/entities/troops.h"
#include "records/config/entity.h"
#include "sim/movement/entity_navigation.h"
#include "sim/world/space/entity_decollider.h"
#include "sim/world/space/tile_map.h"

namespace vorn {
namespace {

// Keeps an entity without physical radius from having an empty tile area.
constexpr float kLeastTileRadius = 0.1f;

// Small steps can vanish here: 3.00 plus 0.004 is rounded back to 3.00.
Vector3 SafePosition(Vector3 point) {
  return {Round(point.x, 2), Round(point.y, 2), Round(point.z, 2)};
}

// Row by row, for the tiles of `area` that are not in `except`.
template <class Visit>
void ForEachTileOutside(const TileMap& map, const TileArea& area, const TileArea& except,
                        Visit visit) {
  // The tile is dereferenced unchecked, so `area` has to lie within the grid; CoveredTiles and
  // FootprintTiles clip to it.
  for (int32_t y = area.minY; y <= area.maxY; ++y) {
    for (int32_t x = area.minX; x <= area.maxX; ++x) {
      if (!except.Contains(x, y)) visit(*map.Get(x, y));
    }
  }
}

bool IsObstacle(const config::BuildingTemplate* building) {
  return building && building->type == config::BuildingType::Obstacle;
}

}  // namespace

void EntityPosition::SetParent(TileEntity& parent) {
  EntityComponent::SetParent(parent);
  // Has to be set before the listing at the end, which does nothing for an entity outside the
  // world. The sizes come first as well, since the covered tiles follow from them.
  inWorld_ = true;
  physicalRadius_ = GetPhysicalRadius(&parent.Template());
  tileRadius_ = std::max(kLeastTileRadius, physicalRadius_);
  if (const config::BuildingTemplate* building = parent.TemplateAsBuilding()) {
    SizeAsBuilding(*building);
  } else if (const config::TroopTemplate* troop = parent.TemplateAsTroop()) {
    flightHeight_ = GetFlightHeight(troop);
    // center_ refers to the entity's own vector, so this lifts the entity itself.
    center_.z += flightHeight_;
    weighted_ = physicalRadius_ > 0;
  } else if (parent.TemplateAsProjectile()) {
    updateTiles_ = false;
  }

  if (weighted_) World().Decollider().Add(*this);
  // Gives back the initial count of 1, so an entity without radius is not collidable until someone
  // retains it.
  if (physicalRadius_ == 0) ReleaseCollider();
  UpdateTileContainers(/*fromScratch=*/true);
}

void EntityPosition::SizeAsBuilding(const config::BuildingTemplate& building) {
  tileWidth_ = building.width;
  tileHeight_ = building.height;
  // A side of 0 counts as 1 here. A building of 3 by 2 with its corner at (10, 20) gets the offset
  // (1.5, 1) and the centre (11.5, 21).
  centerOffset_ =
      TilePosition{std::max(1, tileWidth_), std::max(1, tileHeight_)}.ToVector3() * 0.5f;
  center_ = SafePosition(center_ + centerOffset_);
  if (tileWidth_ >= 1 && tileHeight_ >= 1) {
    tileRadius_ = std::sqrt(static_cast<float>(int64_t{tileWidth_} * tileHeight_)) * 0.5f;
  }
  // Makes room for the ring of one tile that MarkObstacleSurroundings marks; FootprintTiles clips
  // to this radius and would cut the ring off.
  if (IsObstacle(&building)) tileRadius_ += 1;
}

void EntityPosition::Tick(float deltaTime) {
  // Taken before anything turns the entity in this tick. After a turn the two differ until the
  // next tick evens them out.
  lastFacing_ = facing_;
  if (EntityNavigation* navigation = Navigation()) navigation->HandleGravity(deltaTime);
  // Only units fall. Anything else has nothing to do here until it turns.
  if (!Entity().IsUnit()) SetTicking(false);
}

void EntityPosition::PopulateToLayoutTO(config::LayoutEntity& to) const {
  to.x = TopLeft().x;
  to.y = TopLeft().y;
}

void EntityPosition::OnRemoved() {
  // A second call does nothing, and with the flag down no later move can list the entity again.
  if (!std::exchange(inWorld_, false)) return;
  UnregisterFromTileContainers();
  if (weighted_) World().Decollider().Remove(*this);
}

TilePosition EntityPosition::Tile() const {
  return TilePosition::Truncated(TopLeft());
}

void EntityPosition::SetCenterPosition(Vector3 center) {
  center_ = SafePosition(center);
  // Before it is attached the entity has no tiles or listeners to update; the position is just
  // stored.
  if (!HasEntity()) return;
  UpdateTileContainers(/*fromScratch=*/true);
  moved.Raise(*this);
}

void EntityPosition::Translate(Vector3 step) {
  MoveBy(step);
  moved.Raise(*this);
}

// Leaves raising `moved` to the caller.
void EntityPosition::MoveBy(Vector3 step) {
  center_ = SafePosition(center_ + step);
  // Steps shorter than about 1.41 tiles touch just the tiles entered and left. A step of (1, 1)
  // has the square 2 and starts from scratch; so does one that is not a number, as the comparison
  // then fails.
  UpdateTileContainers(/*fromScratch=*/!(SqrMagnitude(step) < 2));
}

void EntityPosition::FaceVector(Vector3 direction, bool includeZ) {
  if (!includeZ) direction.z = 0;
  // Without a direction the old facing stays, as for a target straight overhead once z is dropped.
  if (includeZ ? NearlyEqual(direction, {}) : direction == Vector3{}) return;
  facing_ = Normalized(direction);
  if (facing_ != lastFacing_) SetTicking(true);
}

void EntityPosition::FaceToTarget() {
  if (const TileEntity* target = Entity().TargetEntity()) FacePosition(target->CenterPosition());
}

void EntityPosition::GiveUpTiles() {
  // The flag falls even outside the world, so that SetParent won't list the entity; the event
  // needs an actual release.
  if (!std::exchange(updateTiles_, false) || !inWorld_) return;
  UnregisterFromTileContainers();
  givenUpTiles.Raise();
}

void EntityPosition::TakeUpTiles() {
  if (!std::exchange(updateTiles_, true)) UpdateTileContainers(/*fromScratch=*/true);
}

// From scratch it becomes the last comer on all its tiles, which matters to those who search them.
void EntityPosition::UpdateTileContainers(bool fromScratch) {
  if (!updateTiles_ || !inWorld_) return;
  // Raised while the old listing still stands, and even if the tiles turn out to be the same.
  preUpdateTiles.Raise();
  if (fromScratch) UnregisterFromTileContainers();
  if (IsObstacle(Entity().TemplateAsBuilding())) MarkObstacleSurroundings();

  const TileArea covered = CoveredTiles();
  if (covered == tiles_) return;
  const TileArea before = std::exchange(tiles_, covered);
  // Moving from columns 3 to 4 to columns 4 to 5 leaves column 3 and enters column 5. Column 4 is
  // untouched, so the entity keeps its place in the order there.
  ForEachTileOutside(Tiles(), before, covered,
                     [this](TileContainer& tile) { tile.RemoveEntity(Entity()); });
  ForEachTileOutside(Tiles(), covered, before,
                     [this](TileContainer& tile) { tile.AddBlockEntity(Entity()); });
}

void EntityPosition::UnregisterFromTileContainers() {
  // tiles_ is emptied in the same step, which makes a repeated call harmless and lets the next
  // update add all tiles anew.
  ForEachTileOutside(Tiles(), std::exchange(tiles_, {}), {},
                     [this](TileContainer& tile) { tile.RemoveEntity(Entity()); });
}

void EntityPosition::MarkObstacleSurroundings() {
  ForEachTileOutside(Tiles(), FootprintTiles(1), {},
                     [this](TileContainer& tile) { tile.SetObstacle(Entity()); });
}

TileArea EntityPosition::CoveredTiles() const {
  if (Entity().TemplateAsBuilding()) return FootprintTiles(0);
  return TileArea::Around(center_.x, center_.y, physicalRadius_).Within(Tiles().Grid());
}

// Only as far as the tile radius reaches, which is short of the ends of a long, narrow building.
TileArea EntityPosition::FootprintTiles(float margin) const {
  const Vector3 low = TopLeft();
  const Vector3 high = low + TilePosition{tileWidth_, tileHeight_}.ToVector3();
  // The upper edge is exclusive. A 2 by 2 building at (10, 20) covers columns 10 and 11; with a
  // margin of 1 it reaches from 9 to 12.
  return TileArea{CeilToInt(low.x - margin), CeilToInt(low.y - margin),
                  TileArea::LastBelow(high.x + margin), TileArea::LastBelow(high.y + margin)}
      .Within(TileArea::Around(center_.x, center_.y, tileRadius_))
      .Within(Tiles().Grid());
}

TileArea EntityPosition::TilesAround(Vector3 center) const {
  // The low edge is floored before the width is added, so the number of tiles doesn't depend on
  // the fraction. With a tile radius of 1.5, a centre at x 11.5 or 11.9 gives columns 10 to 12.
  const Vector3 low = Floor(center - Vector3{tileRadius_, tileRadius_, 0});
  return {TruncateToInt(low.x), TruncateToInt(low.y), TileArea::LastBelow(low.x + 2 * tileRadius_),
          TileArea::LastBelow(low.y + 2 * tileRadius_)};
}

// The area is not clipped to the map first, so one corner sticking out is enough to fail.
bool EntityPosition::IsCenterPositionWithinTileBounds(Vector3 center) const {
  const TileArea area = TilesAround(center);
  const TileMap& map = Tiles();
  return map.InRange(area.minX, area.minY) && map.InRange(area.maxX, area.maxY) &&
         map.InRange(area.minX, area.maxY) && map.InRange(area.maxX, area.minY);
}

SmallVector<TileContainer*, 16> EntityPosition::TilesAroundCenterPosition(Vector3 center) const {
  SmallVector<TileContainer*, 16> tiles;
  Tiles().ForEachTileContainerInArea(TilesAround(center), [&](TileContainer& tile) {
    tiles.push_back(&tile);
    return true;
  });
  return tiles;
}

// Compares with the area around the present centre, not with the tiles that list the entity.
bool EntityPosition::IsTileWithinBounds(int32_t x, int32_t y) const {
  return TilesAround(center_).Contains(x, y);
}

}  // namespace vorn
