/*
 * Keeps a wall's segments in step with the walls around it. A move, a change of its own tiles or a
 * new building on a watched tile marks the wall as invalidated, which makes it tick;
 * UpdateIfRequired then probes four tiles, watches every tile it looked at and spawns, places or
 * drops segments to match. Watches belong to one update: the next one releases them and sets its
 * own.
 */
#include "sim/world/buildings/entity_large_wall.h"

#include <utility>

#include "config/entities/building_tags.h"
#include "foundation/collections/lists.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/entity_selectable.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/factories/entity_factory.h"
#include "sim/world/space/tile_map.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

using enum DualWallDirection;

// It is being dragged over a place where it can't stand.
bool IsAdrift(const TileEntity& wall) {
  return wall.Selectable() && wall.Selectable()->Moving() && !wall.Position().UpdateTiles();
}

}  // namespace

TilePosition GetWallOffset(DualWallDirection direction) {
  // In the order of DualWallDirection, which is the index. Walls are two tiles wide, so 2 is a
  // neighbour that touches and 3 one behind a gap of one tile.
  static constexpr TilePosition kOffsets[kWallDirectionCount] = {
      {0, 0},  {-2, -1}, {-2, 0}, {-3, 0}, {-2, 1}, {-2, 2},
      {-1, 2}, {0, 2},   {0, 3},  {1, 2},  {2, 2}};
  return kOffsets[static_cast<size_t>(direction)];
}

void EntitySlaveWall::SetParent(TileEntity& parent) {
  // The first time has already set the shared status and the tag, and the entity keeps both while
  // it is spare.
  if (HasEntity()) return;  // a spare one is back
  EntityComponent::SetParent(parent);
  parent.ReplaceStatus(parentWall_.Status());
  parent.AddEffectAddedTag(BuildingTags::WallMiddle);
}

void EntityLargeWall::SetParent(TileEntity& parent) {
  EntityComponent::SetParent(parent);
  // The watched tiles were chosen from the old place, so they are released before the wall is
  // marked; a second call finds the list empty.
  const auto leaveTiles = [this] {
    StopWatching();
    SetInvalidated(true);
  };
  onMoved_ = Position().moved.Subscribe([this](EntityPosition&) { SetInvalidated(true); });
  onGivenUpTiles_ = Position().givenUpTiles.Subscribe(leaveTiles);
  onPreUpdateTiles_ = Position().preUpdateTiles.Subscribe(leaveTiles);
  SetInvalidated(true);
}

void EntityLargeWall::OnRemoved() {
  // The subscriptions go first, so that nothing that follows can mark a leaving wall as
  // invalidated and set it ticking again.
  onMoved_.Reset();
  onGivenUpTiles_.Reset();
  onPreUpdateTiles_.Reset();
  StopWatching();
  SetInvalidated(false);
  for (size_t i = segments_.size(); i-- > 0;) {
    if (segments_[i]) segments_[i]->Entity().Remove();
  }
}

void EntityLargeWall::SetInvalidated(bool invalidated) {
  invalidated_ = invalidated;
  SetTicking(invalidated);
}

// ---- The segments ----

void EntityLargeWall::UpdateIfRequired() {
  if (!invalidated_) return;
  StopWatching();
  // Cleared after the old watches are gone and before the new ones are set: a change that comes in
  // during the search marks the wall again and isn't lost.
  SetInvalidated(false);
  const auto neighbours = FindNeighbours();
  bool changed = false;
  // Stops before index 0, which is Invalid: failed probes set that bit, and it must not become a
  // segment.
  for (size_t i = segments_.size(); i-- > 1;) {
    EntitySlaveWall*& segment = segments_[i];
    // Counts only segments that appear or vanish. One that stays is still placed again below,
    // since the wall may have moved or have another neighbour there.
    changed |= neighbours[i] != (segment != nullptr);
    if (neighbours[i]) {
      if (!segment) segment = TakeSpareSegment();
      if (!segment) segment = &SpawnSegment();
      PlaceSegment(*segment, static_cast<DualWallDirection>(i));
    } else if (segment) {
      DropSegment(*std::exchange(segment, nullptr));
    }
  }
  if (changed) wallsCountChanged.Raise();
}

EntitySlaveWall& EntityLargeWall::SpawnSegment() {
  EntityFactory& factory = World().Factory();
  TileEntity& entity = factory.Create(factory.GetLargeWallSlaveTemplate(), Owner(), 0);
  entity.viewRepresentable = false;
  // Place, parent and shared status are all set before the entity enters the world; PlaceSegment
  // then moves it to its joint.
  entity.Position().SetCenterPosition({CenterPosition().x, CenterPosition().y, 0});
  entity.Building()->placementParent = Entity().Building();
  auto& segment = entity.Add<EntitySlaveWall>(Entity());
  World().Entities().Add(entity);
  return segment;
}

// A world frees nothing, and a dragged wall changes its segments at every step. In a battle they
// change seldom, and recorded ones have a new id for each.
void EntityLargeWall::DropSegment(EntitySlaveWall& segment) {
  segment.Entity().Remove();
  if (World().Setup().IsPeaceful()) spareSegments_.push_back(&segment);
}

// Null for none. The one that was dropped first is the first to have left the world.
EntitySlaveWall* EntityLargeWall::TakeSpareSegment() {
  if (spareSegments_.empty()) return nullptr;
  EntitySlaveWall* segment = spareSegments_.front();
  // A removed entity can still be listed in the world. If the oldest spare one is, the later ones
  // are no better, and the caller spawns a new one.
  if (Contains(World().Entities().All(), &segment->Entity())) return nullptr;
  spareSegments_.erase(spareSegments_.begin());
  segment->Position().SetCenterPosition({CenterPosition().x, CenterPosition().y, 0});
  World().Entities().AddAgain(segment->Entity());
  return segment;
}

void EntityLargeWall::PlaceSegment(EntitySlaveWall& segment, DualWallDirection direction) {
  const TilePosition offset = GetWallOffset(direction);
  const TileContainer* tile = TileAt(offset);
  segment.connectingWall = tile ? tile->GetBuilding() : nullptr;
  // Half the offset is the middle between the two centres: for Top2, {-3, 0}, that is 1.5 tiles
  // towards lower x.
  segment.Position().SetCenterPosition(
      ToVector3(ToVector2(CenterPosition()) + offset.ToVector2() * 0.5f));
}

// ---- Finding the neighbours: four tiles tell of all ten directions ----

std::bitset<kWallDirectionCount> EntityLargeWall::FindNeighbours() {
  std::bitset<kWallDirectionCount> found;
  // No tile is watched in this case; the next move of the wall marks it again.
  if (IsAdrift(Entity())) return found;
  for (const DualWallDirection direction :
       {ProbeTop(), ProbeTopRight(), ProbeRight(), ProbeBottomRight()}) {
    // The probes have no valid direction in common, so a wall has at most four segments.
    found.set(static_cast<size_t>(direction));
  }
  return found;
}

// With its own centre at (10, 10), a wall at (8, 9) gives TopSlightLeft, one at (8, 10) Top1 and
// one at (7, 10) Top2, if the gap is free. One at (7, 9) is out of line across a gap and isn't
// joined.
DualWallDirection EntityLargeWall::ProbeTop() {
  const Vector3* other = ProbeForWall({-2, 0});
  if (!other) return Invalid;
  const Vector3& own = CenterPosition();
  const bool touches = other->x == own.x - 2;
  if (other->y == own.y - 1) return touches ? TopSlightLeft : Invalid;
  if (other->y != own.y) return Invalid;
  if (touches) return Top1;
  // Any building in the gap prevents the joint. If the first tile is taken, the second needs no
  // watch, for the answer can't change before the first does.
  return Watch({-1, 0}) || Watch({-1, 1}) ? Invalid : Top2;
}

DualWallDirection EntityLargeWall::ProbeTopRight() {
  const Vector3* other = ProbeForWall({-1, 2});
  if (!other) return Invalid;
  const Vector3& own = CenterPosition();
  // The other's x needs no check: one tile nearer, the two walls would overlap.
  if (other->y == own.y + 1) return TopSlightRight;
  return other->x == own.x - 2 ? TopRight : RightSlightTop;
}

DualWallDirection EntityLargeWall::ProbeRight() {
  const Vector3* other = ProbeForWall({1, 3});
  if (!other) return Invalid;
  const Vector3& own = CenterPosition();
  const bool inLine = other->x == own.x;
  if (other->y == own.y + 2) return inLine ? Right1 : RightSlightBottom;
  // Here the other wall is three tiles away, so both tiles of the gap have to be empty.
  return !inLine || Watch({0, 2}) || Watch({1, 2}) ? Invalid : Right2;
}

DualWallDirection EntityLargeWall::ProbeBottomRight() {
  const Vector3* other = ProbeForWall({2, 2});
  const Vector3& own = CenterPosition();
  // A wall at x + 2 and y + 1 is left out because it finds this one itself, as its TopSlightLeft.
  return other && other->y == own.y + 2 && other->x == own.x + 2 ? BottomRight : Invalid;
}

// The centre of another wall on that tile, if there is one to join.
const Vector3* EntityLargeWall::ProbeForWall(TilePosition offset) {
  // Watched even when nothing stands there, so that a wall built later marks this one.
  const TileEntity* other = Watch(offset);
  const bool connectable = other && other != &Entity() && other->IsWall() && !IsAdrift(*other);
  return connectable ? &other->CenterPosition() : nullptr;
}

TileContainer* EntityLargeWall::TileAt(TilePosition offset) const {
  const TilePosition tile = Position().Tile() + offset;
  return Tiles().Get(tile.x, tile.y);
}

// Gives the building on that tile; when it changes, the segments are made anew.
TileEntity* EntityLargeWall::Watch(TilePosition offset) {
  TileContainer* tile = TileAt(offset);
  if (!tile) return nullptr;
  watched_.push_back(
      {tile, tile->buildingChanged.Subscribe([this](TileContainer&) { SetInvalidated(true); })});
  return tile->GetBuilding();
}

void EntityLargeWall::StopWatching() {
  while (!watched_.empty()) {
    TileContainer& tile = *watched_.back().tile;
    // The subscription ends before the tile is touched, so that RemoveEntity can't call back into
    // this wall through it.
    watched_.pop_back();
    if (tile.GetBuilding() == &Entity()) tile.RemoveEntity(Entity());
  }
}

}  // namespace vorn
