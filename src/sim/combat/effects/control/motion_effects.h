// Effects that move their bearer through a fixed figure and keep it busy meanwhile. Code makes
// them, with no template; they end with their figure.
#pragma once

#include "sim/combat/effects/entity_effect.h"

namespace vorn {

// The bearer is thrown and tips over, lies for a while, and gets up.
class FallOverEffect : public EntityEffect {
 public:
  explicit FallOverEffect(Vector3 velocity)  // [tiles/s]
      : velocity_(velocity), direction_(Normalized(velocity)) {}
  void SetParent(TileEntity& parent) override;
  void Tick(float deltaTime) override;
  bool NeedsTick() const override { return true; }
  void OnRemoved() override;

 private:
  void Fall(float deltaTime);
  void TurnTowards(Vector3 facing, float maxRadians, float maxLengthChange) const;

  Vector3 velocity_;
  const Vector3 direction_;
  bool firstUpdate_ = true;
  bool doneFalling_ = false;
  float lieTimeSoFar_ = 0;
  float getUpTimeSoFar_ = 0;
};

// The bearer leaps to a point, over whatever is in between.
class JumpingEffect : public EntityEffect {
 public:
  explicit JumpingEffect(Vector3 landingTarget) : landingTarget_(landingTarget) {}
  void SetParent(TileEntity& parent) override;
  void Tick(float deltaTime) override;
  bool NeedsTick() const override { return true; }
  void OnRemoved() override;

 private:
  bool StepTowards(Vector3 point, float deltaTime);  // true once it is there

  const Vector3 landingTarget_;
  Vector3 midPoint_;
  float height_ = 0;  // its own: gravity pulls the bearer down faster than it can rise
  bool reachedMidPoint_ = false;
};

}  // namespace vorn
