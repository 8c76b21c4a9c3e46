/*
 * Steers by feel: each tick compares the free ground on three sides, picks a direction, turns
 * towards it and moves. Two timers feed back into the next tick: blockedTime_ widens the look, and
 * timeTurning_ quickens the turn. The nose and the motion are kept as separate directions, and the
 * height is worked out apart from both. The velocity in the entity's navigation supplies the first
 * speed and is read again in every turn, so the navigation must exist.
 */
#include "sim/movement/vehicles/vehicle_sub_navigation_unpathed.h"

#include <algorithm>
#include <cmath>

#include "config/entities/troops.h"
#include "foundation/math/quaternion.h"
#include "foundation/math/rounding.h"
#include "records/config/entity.h"
#include "sim/movement/entity_navigation.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/space/tile_map.h"

namespace vorn {
namespace {

constexpr Vector3 kVertical{0, 0, 1};
constexpr float kHomeAreaSize = 40;    // [tiles] to which a vehicle that has strayed finds back
constexpr float kClearlyFreer = 1.5f;  // [tiles] by which one side must win for it to change sides
constexpr float kClimbSpeed = 30;      // [tiles/s]
// Descent is begun early: from height 5 to 1 it allows 4 * 0.3 = 1.2 s, which at 4 tiles/s means
// 4.8 tiles before the end. At kClimbSpeed the drop itself takes far less.
constexpr float kDescentSecondsPerTile = 0.3f;

// Looks at one axis. At 42 a negative direction leads back, at -1 a positive one; from 0 to 40
// neither counts.
bool LeadsBackHome(float position, float direction) {
  return (position > kHomeAreaSize && direction < 0) || (position < 0 && direction > 0);
}

}  // namespace

bool VehicleSubNavigationUnpathed::Drive(float deltaTime) {
  // Counts the speed of the last tick, whether or not the vehicle got anywhere, so one that is
  // stuck comes to its end too.
  distanceLeft_ -= speed_ * deltaTime;
  timeTurning_ += deltaTime;
  const Vector3 direction = CalculatePreferredSteeringDirection();
  const bool blocked = DoSteering(deltaTime, Entity().CenterPosition() + direction);
  blockedTime_ = blocked ? blockedTime_ + deltaTime : 0;
  return blocked;
}

Vector3 VehicleSubNavigationUnpathed::GetProjectedViewPosition(float deltaTime) const {
  return SwapYZ(Entity().CenterPosition() + (Normalized(driveMoveDir_) * speed_) * deltaTime);
}

// ---- Where to ----

Vector3 VehicleSubNavigationUnpathed::CalculatePreferredSteeringDirection() {
  const GameFeatures& tunables = Entity().World().Tunables();
  const Vector3 facing = Entity().Position().Facing();
  // Each second of being stuck adds one degree to both sides.
  const float degrees = tunables.Car_LookAngle + blockedTime_;
  const Vector3 left = AngleAxis(-degrees, kVertical) * facing;
  const Vector3 right = AngleAxis(degrees, kVertical) * facing;

  const float freeAhead = DoLookAhead(Normalized(facing));
  const float freeLeft = DoLookAhead(left);
  const float freeRight = DoLookAhead(right);
  if (std::min({freeLeft, freeAhead, freeRight}) >= tunables.Car_SteerThreshold) {
    timeTurning_ = 0;
    return facing;
  }

  // The margin stops it from wavering between similar sides. While it goes left with 2 tiles free,
  // 3 on the right change nothing, but 4 make it switch, and the new turn starts gently again.
  const float gainOnOtherSide = prevLeft_ ? freeRight - freeLeft : freeLeft - freeRight;
  if (gainOnOtherSide > kClearlyFreer) {
    prevLeft_ = !prevLeft_;
    timeTurning_ = 0;
  }
  return prevLeft_ ? left : right;
}

// How many tiles are free that way. Where it may not drive at all: how well that way leads back.
float VehicleSubNavigationUnpathed::DoLookAhead(Vector3 direction) const {
  const float lookDistance = Entity().World().Tunables().Car_LookAhead;
  const Vector3 center = Entity().CenterPosition();
  // Off the drivable ground, counting free tiles would tell nothing. Each axis that leads home is
  // worth half the look distance instead, so at (42, -1) the direction (-0.7, 0.7) scores in full.
  if (!CheckTile(center)) {
    float score = 0;
    if (LeadsBackHome(center.x, direction.x)) score += lookDistance * 0.5f;
    if (LeadsBackHome(center.y, direction.y)) score += lookDistance * 0.5f;
    return score;
  }

  const Vector3 step = Normalized(direction);
  for (float distance = 1; distance <= lookDistance; ++distance) {
    // The distance to the first blocked tile, so 1 is the least that this loop can give.
    if (!CheckTile(center + step * distance)) return distance;
  }
  return lookDistance;
}

bool VehicleSubNavigationUnpathed::CheckTile(Vector3 position) const {
  const TileMap& tiles = Entity().World().Tiles();
  const int32_t x = RoundToEvenInt(position.x);
  const int32_t y = RoundToEvenInt(position.y);
  // Whether a tile is clear is asked only once it is known to lie within the bounds.
  return tiles.IsTileWithinWalkableBoundsForCanvas(x, y) && tiles.TileIsClearForDriving(x, y);
}

// ---- Getting there ----

bool VehicleSubNavigationUnpathed::DoSteering(float deltaTime, Vector3 target) {
  EntityPosition& position = Entity().Position();
  const Vector3& velocity = Entity().Navigation()->velocity;
  if (form_.changeMoveDirRate <= 0 && form_.rotateRate <= 0) {  // it can't steer
    const bool blocked = Move(WithClimb(velocity, deltaTime));
    position.FaceVector(velocity);
    return blocked;
  }

  // The first tick takes over the motion that the entity came with. Both directions must be set
  // here before Turn can rotate them.
  if (!hasEverSetFacing_) {
    hasEverSetFacing_ = true;
    speed_ = Magnitude(velocity);
    Move(velocity);
    driveFaceDir_ = driveMoveDir_ = position.Facing();
    return false;
  }

  Turn(deltaTime, target);
  speed_ = std::min(speed_ + form_.acceleration * deltaTime, form_.moveSpeed);
  const bool blocked = Move(WithClimb((Normalized(driveMoveDir_) * speed_) * deltaTime, deltaTime));
  position.FaceVector(driveFaceDir_);
  return blocked;
}

void VehicleSubNavigationUnpathed::Turn(float deltaTime, Vector3 target) {
  Vector3& velocity = Entity().Navigation()->velocity;
  driveMoveDir_.z = driveFaceDir_.z = velocity.z;
  // With a nose that points against the velocity, a random nudge of up to 5 degrees either way
  // settles the side. It is written to the navigation's own velocity.
  if (std::abs(Angle(driveFaceDir_, velocity) - 180) < 0.1f) {  // neither way round is the nearer
    TileRandom& random = Entity().World().Random("VehicleSubNavigationUnpathed::Turn");
    const float degrees = random.Range(0.0f, 10.0f) - 5;
    velocity = AngleAxis(degrees, kVertical) * velocity;
  }

  // The wider the motion and the velocity are apart, the faster both turn: 90 degrees add 0.9 to
  // each rate, and timeTurning_ adds its seconds on top.
  const float skid = Angle(driveMoveDir_, velocity) * 0.01f;
  const float faceStep = (form_.rotateRate + skid) * deltaTime + timeTurning_ * deltaTime;
  const float moveStep = (skid + form_.changeMoveDirRate) * deltaTime + timeTurning_ * deltaTime;
  driveFaceDir_ = RotateTowards(driveFaceDir_, target - Entity().CenterPosition(), faceStep, 1);
  // Follows the nose as just turned, so the order of these two lines matters. The lower rate of
  // the two decides how far the motion trails behind.
  driveMoveDir_ = RotateTowards(driveMoveDir_, driveFaceDir_, moveStep, 1);
  driveMoveDir_.z = driveFaceDir_.z = velocity.z;
}

// Up to its cruising height, and down again in time for the end.
Vector3 VehicleSubNavigationUnpathed::WithClimb(Vector3 step, float deltaTime) {
  const float ownHeight = GetFlightHeight(Entity().TemplateAsTroop());
  if (distanceLeft_ / form_.moveSpeed < (form_.height - ownHeight) * kDescentSecondsPerTile) {
    // Stays set for good, so a vehicle that has begun to land doesn't climb again.
    landing_ = true;
  }
  const float climb = (landing_ ? ownHeight : form_.height) - Entity().CenterPosition().z;
  const float limit = kClimbSpeed * deltaTime;
  // The height of the given step is replaced, not added to. In a tick of 0.05 s the limit is 1.5
  // tiles, so a climb of 4 takes 1.5, 1.5 and 1.
  return {step.x, step.y, std::max(-limit, std::min(climb, limit))};
}

bool VehicleSubNavigationUnpathed::Move(Vector3 step) const {
  return Entity().Position().TranslateWithCollisions(step, {.walls = form_.ignoresBuildings});
}

}  // namespace vorn
