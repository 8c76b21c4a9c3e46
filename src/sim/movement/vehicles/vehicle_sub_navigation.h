// Moves an entity the way a vehicle moves. A navigation owns one for a manoeuvre or a journey,
// tells it where to go, and lets it drive once in each tick.
#pragma once

#include "foundation/math/vector3.h"

namespace vorn {

class TileEntity;

class VehicleSubNavigation {
 public:
  explicit VehicleSubNavigation(TileEntity& entity) : entity_(entity) {}
  VehicleSubNavigation(const VehicleSubNavigation&) = delete;
  VehicleSubNavigation& operator=(const VehicleSubNavigation&) = delete;
  virtual ~VehicleSubNavigation() = default;

  // One step. True when a neighbour pushed the entity.
  virtual bool Drive(float deltaTime) = 0;
  virtual bool HasReachedEndOfPath() const = 0;

  // For views: where it will be after so many seconds, in the scene's coordinates.
  virtual Vector3 GetProjectedViewPosition(float deltaTime) const = 0;
  // The same at the height that the entity has now.
  Vector3 GetProjectedViewPositionAtHeight(float deltaTime) const;

 protected:
  TileEntity& Entity() const { return entity_; }

 private:
  TileEntity& entity_;
};

}  // namespace vorn
