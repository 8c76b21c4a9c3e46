// Where an entity is, how big it is and which way it faces. It keeps the entity listed in the tiles
// that it covers, and pushes it off its neighbours. x and y are on the ground [tiles], z is up; the
// centre is kept to two decimals.
#pragma once

#include <cstdint>

#include "foundation/math/vector2.h"
#include "sim/world/entity/entity_component.h"
#include "sim/world/space/tile_area.h"

namespace vorn {

class TileContainer;

// The kinds of neighbour that don't push.
struct CollisionsIgnored {
  bool walls = false;
  bool buildings = false;
  bool troops = false;
};

class EntityPosition : public EntityComponent {
 public:
  explicit EntityPosition(TileEntity& entity) : center_(entity.center_) {}

  // Until then a building's position is its top-left corner.
  void SetParent(TileEntity& parent) override;
  void Tick(float deltaTime) override;
  void PopulateToLayoutTO(config::LayoutEntity& to) const override;
  void OnRemoved() override;

  // ---- Place and size ----
  const Vector3& Center() const { return center_; }
  Vector3 TopLeft() const { return GetTopLeftFrom(center_); }
  TilePosition Tile() const;  // of the top-left corner
  Vector3 GetTopLeftFrom(Vector3 center) const { return center - centerOffset_; }
  Vector3 GetCenterPositionFromTopLeft(Vector3 topLeft) const { return centerOffset_ + topLeft; }
  float PhysicalRadius() const { return physicalRadius_; }
  int32_t TileWidth() const { return tileWidth_; }  // 0 for what is no building
  int32_t TileHeight() const { return tileHeight_; }
  float Weight() const { return weighted_ ? 1 : 0; }  // 0: no push moves it
  float FlightHeight() const { return flightHeight_; }
  bool Flying() const { return flightHeight_ > 0 || flyingOverride_; }
  void SetFlyingOverride(bool flying) { flyingOverride_ = flying; }

  // ---- Moving ----
  void SetCenterPosition(Vector3 center);
  void SetTopLeftPosition(Vector3 topLeft) { SetCenterPosition(centerOffset_ + topLeft); }
  void Translate(Vector3 step);
  // True when a neighbour pushed it; only that push raises `moved`.
  bool TranslateWithCollisions(Vector3 step, CollisionsIgnored ignored);
  Event<EntityPosition&> moved;

  // ---- Facing ----
  const Vector3& Facing() const { return facing_; }
  const Vector3& LastFacing() const { return lastFacing_; }  // at the start of this tick
  void FaceVector(Vector3 direction, bool includeZ = false);
  void FacePosition(Vector3 position) { FaceVector(position - center_); }
  void FaceToTarget();

  // ---- Distances, heights included. Those from an outline may be negative ----
  float GetDistance(Vector3 point) const { return Distance(center_, point); }
  float GetDistance(const TileEntity& other) const { return GetDistance(other.CenterPosition()); }
  float GetDistanceSquared(const TileEntity& other) const {
    return SqrMagnitude(center_ - other.CenterPosition());
  }
  float GetDistanceFromOuter(Vector3 point) const { return GetDistance(point) - physicalRadius_; }
  float GetDistanceFromOuterToOuter(Vector3 point, float radius) const {
    return (GetDistance(point) - radius) - physicalRadius_;
  }
  float GetDistanceFromOuterToOuter(const TileEntity& other) const {
    return GetDistanceFromOuterToOuter(other.CenterPosition(), other.Position().physicalRadius_);
  }
  bool IsInRange(Vector3 point, float range) const {
    return SqrMagnitude(center_ - point) <= range * range;
  }
  bool IsInRange(const TileEntity& other, float range) const {
    return IsInRange(other.CenterPosition(), range);
  }

  // ---- Collisions: each release is undone by one retain ----
  bool Collidable() const { return collidableRetainCount_ > 0; }
  void RetainCollider() { ++collidableRetainCount_; }
  void ReleaseCollider() { --collidableRetainCount_; }
  CollisionsIgnored decolliderIgnores;  // when the world pushes standing units apart
  Event<> botsCollide;                  // for each neighbour that it overlaps
  // For the handler of `botsCollide`, once another call of it would change nothing: it is not
  // raised for the neighbours still to come in this step. They push all the same.
  void SkipFurtherCollisionEvents() { collisionEventsSkipped_ = true; }

  // ---- Its tiles ----
  bool UpdateTiles() const { return updateTiles_; }  // whether it is listed in any
  void GiveUpTiles();
  void TakeUpTiles();
  bool IsCenterPositionWithinTileBounds(Vector3 center) const;
  SmallVector<TileContainer*, 16> TilesAroundCenterPosition(Vector3 center) const;
  bool IsTileWithinBounds(int32_t x, int32_t y) const;
  Event<> givenUpTiles;
  Event<> preUpdateTiles;

 private:
  friend TileWorldEntityDecollider;
  friend class EntityVisits;

  void SizeAsBuilding(const config::BuildingTemplate& building);
  void MoveBy(Vector3 step);
  void UpdateTileContainers(bool fromScratch);
  void MarkObstacleSurroundings();
  void UnregisterFromTileContainers();
  TileArea CoveredTiles() const;
  TileArea FootprintTiles(float margin) const;
  TileArea TilesAround(Vector3 center) const;

  enum class Pass : bool { Step, Decollider };
  void CalCollisionForces(CollisionsIgnored ignored, Pass pass);
  bool IsPushedBy(const TileEntity& neighbour, CollisionsIgnored ignored, Pass pass) const;
  void CollideWith(const TileEntity& neighbour, Pass pass);
  Vector2 DrawForceOffSameSpot(const TileEntity& other) const;
  float ScalePush(float push, const TileEntity& neighbour) const;
  void AnnounceCollision();
  bool ApplyCollisionForces();

  Vector3& center_;  // the entity's
  Vector3 centerOffset_;
  float physicalRadius_ = 0;
  uint64_t lastVisit_ = 0;  // the range search that met it last
  float tileRadius_ = 0;    // half the side of the square in which it may be listed
  TileArea tiles_;          // those that list it
  int32_t tileWidth_ = 0;
  int32_t tileHeight_ = 0;
  float flightHeight_ = 0;
  bool flyingOverride_ = false;
  bool updateTiles_ = true;
  bool inWorld_ = false;  // and not yet out of it again
  bool weighted_ = false;
  bool decollided_ = false;  // the decollider has its force for this tick
  bool collisionEventsSkipped_ = false;
  int32_t collidableRetainCount_ = 1;
  Vector2 collisionForce_;
  Vector3 facing_{0, -1, 0};
  Vector3 lastFacing_;
};

}  // namespace vorn
