// The short move that an ability has its caster make before or after the cast.
#pragma once

namespace vorn {

class EntityNavigation;

class AbilityMovement {
 public:
  explicit AbilityMovement(EntityNavigation* navigation) : navigation_(navigation) {}

  // Towards the navigation's target or, for a negative distance [tiles], backwards. False when
  // there is no move to make: no navigation, no target, or no way to it.
  bool Start(float speedMultiplier, float distance);
  bool Moving() const { return moving_; }
  // Ends the move and gives true if the caster has arrived.
  bool TryFinish();

 private:
  bool SetOff(float distance);

  EntityNavigation* const navigation_;
  float previousWalkMultiplier_ = 1;
  bool moving_ = false;
};

}  // namespace vorn
