// Of a troop that was thrown out by another. It stands at its place from the start, but sleeps for
// as long as views show it travelling there and getting ready.
#pragma once

#include "sim/world/entity/entity_component.h"

namespace vorn {

class EntityMinion : public EntityComponent {
 public:
  // [tiles/s], [s]
  EntityMinion(Vector3 origin, float travelSpeed, float activationTime)
      : origin_(origin), travelSpeed_(travelSpeed), activationTime_(activationTime) {}
  void SetParent(TileEntity& parent) override;

  const Vector3& Origin() const { return origin_; }
  float TravelTime() const { return travelTime_; }  // [s], once it is attached
  float ActivationTime() const { return activationTime_; }

 private:
  const Vector3 origin_;
  const float travelSpeed_;
  const float activationTime_;
  float travelTime_ = 0;
};

}  // namespace vorn
