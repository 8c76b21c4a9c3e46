// The pathed vehicles that may leave the ground: flyers and jets, journeys about the home base, and
// troops that enter a battle. They cruise at a height, and come down when the path nears its end.
#pragma once

#include "sim/movement/vehicles/vehicle_sub_navigation_pathed.h"

namespace vorn {

class VehicleSubNavigationCruising : public VehicleSubNavigationPathed {
 public:
  // It has a path and is one step beyond the last point.
  virtual bool TargetReached() const { return HasPath() && TimeAlongPath() >= PathLength(); }

 protected:
  explicit VehicleSubNavigationCruising(TileEntity& entity);

  static bool FindStraightPath(Vector2 start, Vector2 end, bool append, Points& route);
  // On the curve through the route's points rather than on the lines between them.
  float AddPathSteps(Points& steps, std::span<const Vector2> route, size_t index,
                     float carryOver) const override;
  Vector3 ModifyVelocity(Vector3 velocity, float deltaTime) override;
  bool DoTranslation(Vector3 velocity) override;  // through everything

  float height_ = 0;

 private:
  const float flightHeight_;  // the troop's own, at which it lands
  bool landing_ = false;
};

// Flies straight from one point that it is given to the next.
class VehicleSubNavigationAir : public VehicleSubNavigationCruising {
 public:
  explicit VehicleSubNavigationAir(TileEntity& entity) : VehicleSubNavigationCruising(entity) {}

  void SetTechnique(const config::TechniqueTemplate* technique) override;  // of the air kind
  void SetData(float speed, float flyHeight);
  bool TargetReached() const override { return HasPath() && HasReachedEndOfPath(); }

 protected:
  bool FindPath(Vector2 start, Vector2 end, bool append, Points& route) override {
    return FindStraightPath(start, end, append, route);
  }
  void DoPathPreSmoothing(Points&) const override {}
};

// A journey with a destination on the home base.
class VehicleSubNavigationCanvas : public VehicleSubNavigationCruising {
 public:
  VehicleSubNavigationCanvas(TileEntity& entity, const config::CanvasVehicleFormTemplate* form);

  // Where the route stops short of the target, it goes on straight.
  void AppendTargetPosition(Vector3 targetPosition) override;

 protected:
  bool FindPath(Vector2 start, Vector2 end, bool append, Points& route) override;

 private:
  bool goesStraight_ = false;
};

// The drive into a battle. Unlike the others it is pushed by what it meets.
class VehicleSubNavigationEntrance : public VehicleSubNavigationCruising {
 public:
  VehicleSubNavigationEntrance(TileEntity& entity, const config::EntranceTemplate& entrance);

 protected:
  bool FindPath(Vector2 start, Vector2 end, bool append, Points& route) override;
  bool DoTranslation(Vector3 velocity) override {
    return VehicleSubNavigationPathed::DoTranslation(velocity);
  }

 private:
  bool goesStraight_;
};

}  // namespace vorn
