// The short move that an ability has its caster make before or after the cast. It takes the caster
// along, whatever his navigation is after, and lasts no longer than the way takes unhindered.
#pragma once

#include "foundation/math/vector3.h"

namespace vorn {

class EntityNavigation;

class AbilityMovement {
 public:
  explicit AbilityMovement(EntityNavigation* navigation) : navigation_(navigation) {}

  // Towards the navigation's target or, for a negative distance [tiles], backwards. False when
  // there is no move to make: no navigation, no target, no way to it, or nobody who can walk.
  bool Start(float speedMultiplier, float distance);
  void Tick(float deltaTime);
  void Stop() { secondsLeft_ = 0; }
  bool Moving() const { return secondsLeft_ > 0; }

 private:
  Vector3 FindGoal(float distance) const;

  EntityNavigation* const navigation_;
  Vector3 goal_;
  float speed_ = 0;  // [tiles/s]
  float secondsLeft_ = 0;
};

}  // namespace vorn
