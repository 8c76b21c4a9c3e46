/*
 * Moves an entity through a fall or a leap, one step per tick, with the progress kept in the
 * effect. A fall passes through tipping over, lying and getting up; a leap follows two straight
 * legs, to a raised middle point and down to the landing target. `OnRemoved` gives back whatever
 * `SetParent` took, so each change to one needs its counterpart in the other.
 */
#include "sim/combat/effects/control/motion_effects.h"

#include <utility>

#include "foundation/math/quaternion.h"
#include "sim/movement/entity_navigation.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"

namespace vorn {
namespace {

constexpr float kFallRate = 12;         // [radians/s]
constexpr float kRetardationRate = 10;  // [tiles/s each second]
// For a level throw the direction has length 1, so this slope is about 79 degrees downwards.
constexpr float kLyingSlope = -5;       // it ends up facing this far down for each tile ahead
constexpr float kLieTime = 2;           // [s]
constexpr float kGetUpTime = 0.2f;      // [s]
constexpr float kGetUpRate = 10;        // [radians/s]

constexpr float kJumpHeight = 2;  // [tiles]
constexpr float kJumpSpeedFactor = 1.5f;
constexpr float kCloseEnough = 0.25f;  // [tiles]

}  // namespace

// ---- Falling over ----

void FallOverEffect::SetParent(TileEntity& parent) {
  EntityEffect::SetParent(parent);
  Status().AddBusyLocker(*this);
}

void FallOverEffect::Tick(float deltaTime) {
  if (!doneFalling_) {
    Fall(deltaTime);
  } else if (lieTimeSoFar_ < kLieTime) {
    lieTimeSoFar_ += deltaTime;
  } else if (getUpTimeSoFar_ < kGetUpTime) {
    getUpTimeSoFar_ += deltaTime;
    // At 10 radians/s for 0.2 s it can turn 2 radians, more than the 1.4 or so from lying to
    // level.
    TurnTowards(direction_, kGetUpRate * deltaTime, 0);
  } else {
    Remove();
  }
}

void FallOverEffect::OnRemoved() {
  Status().RemoveBusyLocker(*this);
}

void FallOverEffect::Fall(float deltaTime) {
  // The first tick snaps to the direction of the throw; tipping starts with the second.
  if (std::exchange(firstUpdate_, false)) {
    Position().FaceVector(direction_);
  } else {
    TurnTowards({direction_.x, direction_.y, kLyingSlope}, kFallRate * deltaTime, deltaTime);
  }
  Position().Translate(velocity_ * deltaTime);

  // A throw at 5 tiles/s stops after about half a second. Normalizing happens only while speed is
  // left, so never on a zero vector.
  const float speed = Magnitude(velocity_) - kRetardationRate * deltaTime;
  if (speed > 0) {
    velocity_ = Normalized(velocity_) * speed;
  } else {
    doneFalling_ = true;
  }
}

void FallOverEffect::TurnTowards(Vector3 facing, float maxRadians, float maxLengthChange) const {
  Position().FaceVector(RotateTowards(Position().Facing(), facing, maxRadians, maxLengthChange),
                        /*includeZ=*/true);
}

// ---- Jumping ----

void JumpingEffect::SetParent(TileEntity& parent) {
  EntityEffect::SetParent(parent);
  Status().AddBusyLocker(*this);
  Position().ReleaseCollider();
  midPoint_ = Lerp(CenterPosition(), landingTarget_, 0.5f);
  midPoint_.z = kJumpHeight;
  height_ = CenterPosition().z;
}

void JumpingEffect::Tick(float deltaTime) {
  // `StepTowards` takes the walk speed from the navigation, so without one the leap ends where it
  // is.
  if (!Navigation()) {
    Remove();
  } else if (!reachedMidPoint_) {
    reachedMidPoint_ = StepTowards(midPoint_, deltaTime);
  } else if (StepTowards(landingTarget_, deltaTime)) {
    // Being within 0.25 tiles counts as landed, so x and y stay as they are and just the height is
    // put to 0.
    Position().SetCenterPosition({CenterPosition().x, CenterPosition().y, 0});
    Remove();
  }
}

void JumpingEffect::OnRemoved() {
  Position().RetainCollider();
  Status().RemoveBusyLocker(*this);
}

bool JumpingEffect::StepTowards(Vector3 point, float deltaTime) {
  const float stepLength = Navigation()->WalkSpeed() * deltaTime * kJumpSpeedFactor;
  const Vector3 from{CenterPosition().x, CenterPosition().y, height_};
  Position().SetCenterPosition(from + ClampMagnitude(point - from, stepLength));
  height_ = CenterPosition().z;
  return Position().GetDistance(point) <= kCloseEnough;
}

}  // namespace vorn
