// What is on one tile: the entities that overlap it, the building and the wall among them, the
// defences that can see it, and how many routes cross it. Entities list themselves, through their
// position.
#pragma once

#include <cstdint>
#include <span>

#include "foundation/collections/event.h"
#include "foundation/collections/small_vector.h"
#include "sim/world/space/tile_position.h"

namespace vorn {

class EntityOwner;
class TileEntity;

class TileContainer {
 public:
  int32_t X() const { return position_.x; }
  int32_t Y() const { return position_.y; }
  TilePosition Position() const { return position_; }
  // Where a path passes: the middle or, on the rim of a large building, a little further out.
  Vector2 PathPoint() const;

  // ---- Who is here; each of the look-ups may give null ----
  // Buildings, walls and units, in the order in which they came.
  std::span<TileEntity* const> EntitiesByBlock() const { return entities_; }
  bool HoldsOthersThan(const EntityOwner* owner) const {  // of null: anybody
    return !entities_.empty() && (!soleOwner_ || soleOwner_ != owner);
  }
  TileEntity* GetBuilding() const { return building_; }  // a wall too, but no hidden part of one
  bool HasPlacedBuilding() const;
  // Mines, obstacles and the rim of a building larger than 2 by 2 don't block.
  TileEntity* GetBuildingIfBlocking() const { return blockedByBuilding_ ? building_ : nullptr; }
  TileEntity* GetWallSegment() const { return hasWall_ ? FindStandingWall() : nullptr; }
  // The last obstacle that stood on this tile or next to it, even if it is gone.
  TileEntity* GetObstacle() const { return obstacle_; }
  TileEntity* GetWallOrBlockingBuilding() const {
    TileEntity* wall = GetWallSegment();
    return wall ? wall : GetBuildingIfBlocking();
  }
  TileEntity* GetWallOrBuildingOrObstacle() const;
  // That one, unless the troops of a home base may walk across it.
  TileEntity* GetNonCanvasWalkableBuilding() const;
  // The unit whose body holds the point, other than `target`.
  TileEntity* GetBlockingUnit(const TileEntity* target, Vector3 point) const;

  void AddBlockEntity(TileEntity& entity);
  void RemoveEntity(TileEntity& entity);
  void SetObstacle(TileEntity& obstacle) { obstacle_ = &obstacle; }

  // ---- Who can see it, and from how many rings of tiles away ----
  struct LineOfSight {
    TileEntity* entity;
    int32_t range;
  };
  // The nearest first; one entity may come several times. Valid until the next is set or unset.
  std::span<const LineOfSight> LinesOfSightWithin(int32_t range) const;
  bool IsSeenBy(const TileEntity& entity, int32_t range) const;
  void SetLineOfSight(TileEntity& entity, int32_t range);
  void UnsetLineOfSight(const TileEntity& entity);  // only its first

  // What the routes of ground troops add to the cost of a path here: see TileMap::AddRobotPathStep.
  float GetRobotPathCost() const { return robotPathCost_; }

 private:
  friend class TileMap;

  TileEntity* FindStandingWall() const;
  void FindSoleOwner();
  void SetBuildingEntity(TileEntity& entity);

  // What a path search reads comes first.
  TilePosition position_;
  float robotPathCost_ = 0;
  bool blockedByBuilding_ = false;
  bool hasWall_ = false;
  int8_t rimX_ = 0;  // -1 and 1: the first and the last column of a large building
  int8_t rimY_ = 0;
  TileEntity* building_ = nullptr;
  const EntityOwner* soleOwner_ = nullptr;  // of all its entities; null when they have several
  SmallVector<TileEntity*, 3> entities_;
  TileEntity* obstacle_ = nullptr;
  std::span<LineOfSight> linesOfSight_;  // at the start of room that the world owns
  size_t roomForLinesOfSight_ = 0;

 public:
  Event<TileContainer&> buildingChanged;  // one came or left
};

void WriteText(CharArray& out, const TileContainer& tile);  // "TileContainer: 3, 4"

}  // namespace vorn
