// Leans a flyer into its turns. It serves views only: nothing in the simulation reads it.
#pragma once

#include "foundation/math/quaternion.h"

namespace vorn {

class TileEntity;

class Banking {
 public:
  explicit Banking(float radiansPerSecond) : radiansPerSecond_(radiansPerSecond) {}

  // Once in a frame: the orientation `level`, leant as far as the entity's last turn asks for and
  // the frame's time allows. Unchanged before the entity's first tick.
  Quaternion Lean(const TileEntity& entity, Quaternion level) const;

 private:
  float radiansPerSecond_;
  mutable Vector3 prevUp_ = kViewUp;  // views ask a const world
};

}  // namespace vorn
