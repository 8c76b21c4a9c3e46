#include "sim/movement/techniques/entity_scout_navigation.h"

#include <algorithm>
#include <vector>

#include "records/config/combat.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/space/tile_map.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

constexpr float kCastDistance = 3;      // [tiles]
constexpr float kLookAhead = 3;         // [tiles] for a building to round, and as far around there
constexpr float kReturnDistanceSq = 2;  // [tiles²] closer than this, it is back

// The corners of the tiles along a building's outline, once around.
std::vector<Vector3> OutlineOf(const TileEntity& building) {
  const int32_t width = std::min(building.TemplateAsBuilding()->width, TileMap::kMaxSide);
  const int32_t height = std::min(building.TemplateAsBuilding()->height, TileMap::kMaxSide);
  const Vector2 topLeft = ToVector2(building.Position().TopLeft());
  std::vector<Vector3> outline;
  const auto add = [&](int32_t x, int32_t y) {
    outline.push_back(ToVector3(topLeft + TilePosition{x, y}.ToVector2()));
  };
  for (int32_t x = 0; x <= width; ++x) add(x, 0);
  for (int32_t y = 1; y <= height; ++y) add(width, y);
  for (int32_t x = width; x > 0; --x) add(x - 1, height);
  for (int32_t y = height; y > 1; --y) add(0, y - 1);
  return outline;
}

}  // namespace

EntityScoutNavigation::EntityScoutNavigation(TileEntity& entity,
                                             const config::TechniqueScout& technique)
    : TechniqueNavigation(technique), technique_(technique), vehicle_(entity) {
  vehicle_.SetTechnique(&technique);
}

void EntityScoutNavigation::Tick(float deltaTime) {
  if (!hasSetOut_) SetOut();
  if (!hasCast_ && !Busy() && !HasTargetableTarget()) LookForNextTarget();
  if (!TargetEntity() && !hasCast_) return;  // the way back needs none
  const TileContainer* before = Tiles().Get(CenterPosition());
  ApplyNavigation(deltaTime);
  if (RanIntoWall(before, Tiles().Get(CenterPosition()))) blocked_ = true;
}

void EntityScoutNavigation::ApplyNavigation(float deltaTime) {
  if (hasCast_ && HasComeBack()) {
    hasReturned_ = true;
    return;
  }
  if (ShouldCastNow()) {
    CastAtTarget();
    CalcReturnPath();
  }
  vehicle_.Drive(deltaTime);
  SetTravelling(!ReachedTargetPosition());
  const bool stoppedShort = vehicle_.HasReachedEndOfPath() && !ShouldCastNow();
  if (stoppedShort && !hasCast_ && !Busy()) GoAfterTarget();
}

// ---- The way there ----

void EntityScoutNavigation::FindSpecialAttackTarget(Vector3 around) {
  if (FindAndSetSpecialTarget(SearchAround(around))) targetPosition = PointBehindTarget();
}

void EntityScoutNavigation::SetOut() {
  hasSetOut_ = true;
  startPos_ = CenterPosition();
  if (!TargetEntity()) return;
  targetPosition = TargetEntity()->CenterPosition();
  vehicle_.SetTargetPosition(targetPosition);
}

void EntityScoutNavigation::LookForNextTarget() {
  FindSpecialAttackTarget(CenterPosition());
  if (TargetEntity()) vehicle_.SetTargetPosition(targetPosition);
}

// It drives on the ground, so a flyer's height doesn't count towards being there.
bool EntityScoutNavigation::ShouldCastNow() const {
  const float left = Distance(ToVector2(CenterPosition()), ToVector2(targetPosition));
  const bool isThere = blocked_ || left < kCastDistance;
  return !hasCast_ && isThere && !Busy() && (IsTargetInRange() || blocked_) && CanCastAtTarget();
}

// The target has walked on from where the way led. If it hasn't, nothing leads closer.
void EntityScoutNavigation::GoAfterTarget() {
  const Vector3 place = TargetEntity()->CenterPosition();
  if (NearlyEqual(place, targetPosition)) blocked_ = true;
  targetPosition = place;
  vehicle_.SetTargetPosition(place);
}

// Of the two tiles beside a diagonal step only one counts, and that only while the other is free.
// Recorded battles rely on it.
bool EntityScoutNavigation::RanIntoWall(const TileContainer* from, const TileContainer* to) const {
  if (!to || to == from) return false;
  if (to->GetWallSegment()) return true;
  return from && from->X() != to->X() && from->Y() != to->Y() &&
         !Tiles().Get(to->X(), from->Y())->GetWallSegment() &&
         Tiles().Get(from->X(), to->Y())->GetWallSegment();
}

// ---- The way back ----

// The path may end short of the point to which it was to lead.
bool EntityScoutNavigation::HasComeBack() const {
  return SqrMagnitude(targetPosition - CenterPosition()) < kReturnDistanceSq ||
         vehicle_.HasReachedEndOfPath();
}

void EntityScoutNavigation::CalcReturnPath() {
  Vector3 back = startPos_ - CenterPosition();
  if (Magnitude(back) > technique_.returnDistance) {
    back = Normalized(back) * technique_.returnDistance;
  }
  targetPosition = CenterPosition() + back;

  const TileEntity* target = TargetEntity();
  if (blocked_ || !target) {
    vehicle_.SetTargetPosition(targetPosition);
    return;
  }
  vehicle_.CutPathAtCurrent();
  const TileEntity* building = target->TemplateAsBuilding() ? target : FindBuildingAhead();
  if (building) AppendLoopAround(*building);
  vehicle_.AppendTargetPosition(targetPosition);
}

const TileEntity* EntityScoutNavigation::FindBuildingAhead() const {
  const Vector3 ahead = CenterPosition() + Position().Facing() * kLookAhead;
  const TileEntity* nearest = nullptr;
  float nearestDistanceSq = kLookAhead * kLookAhead;
  World().Entities().ForEachEntity(
      [&](const TileEntity& entity) {
        const float distanceSq = SqrMagnitude(entity.CenterPosition() - ahead);
        if (entity.TemplateAsBuilding() && distanceSq < nearestDistanceSq) {
          nearest = &entity;
          nearestDistanceSq = distanceSq;
        }
        return true;
      },
      /*ignoreTargetable=*/true);
  return nearest;
}

void EntityScoutNavigation::AppendLoopAround(const TileEntity& building) {
  std::vector<Vector3> outline = OutlineOf(building);
  const auto nearest = std::min_element(outline.begin(), outline.end(), [&](Vector3 a, Vector3 b) {
    return SqrMagnitude(a - CenterPosition()) < SqrMagnitude(b - CenterPosition());
  });
  std::rotate(outline.begin(), nearest, outline.end());
  for (const Vector3& point : outline) vehicle_.AppendTargetPosition(point);
}

Vector3 EntityScoutNavigation::GetProjectedViewPosInternal(float deltaTime) const {
  return Busy() ? TechniqueNavigation::GetProjectedViewPosInternal(deltaTime)
                : vehicle_.GetProjectedViewPosition(deltaTime);
}

}  // namespace vorn
