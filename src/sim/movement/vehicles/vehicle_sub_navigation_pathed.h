// Drives along a route from the path finder. The route loses its sharp corners and is cut into
// steps of one tile; the vehicle follows a curve through those points at an even speed.
#pragma once

#include <span>
#include <vector>

#include "foundation/math/vector2.h"
#include "records/forward.h"
#include "sim/movement/vehicles/vehicle_sub_navigation.h"

namespace vorn {

class PathFinderControls;

// [tiles] Far more than any map measures. A longer leg comes from bad data and is not driven.
inline constexpr float kLongestLeg = 2048;

class VehicleSubNavigationPathed : public VehicleSubNavigation {
 public:
  using VehicleSubNavigation::VehicleSubNavigation;

  // Takes its speed and manner from a technique of the scout, gunner or mode kind.
  virtual void SetTechnique(const config::TechniqueTemplate* technique);

  // Both do nothing for the target that it has already. The route is searched for at once, and
  // taken up by the next Drive.
  // Without `newTarget` it keeps the old path, from its start, in case there is no new route.
  void SetTargetPosition(Vector3 targetPosition, bool newTarget = false);
  virtual void AppendTargetPosition(Vector3 targetPosition);
  // The path ends with the segment that it is on.
  void CutPathAtCurrent();
  void ClearPath();

  bool Drive(float deltaTime) override;
  bool HasReachedEndOfPath() const override;
  Vector3 GetProjectedViewPosition(float deltaTime) const override;  // on the ground

  // For showing the way: a point for every `resolution` steps of the path.
  std::vector<Vector2> GetPath(float resolution);

 protected:
  using Points = std::vector<Vector2>;

  bool SearchPath(Vector2 start, Vector2 end, PathFinderControls&& controls, Points& route) const;

  // ---- What its kinds do their own way ----
  // Adds the way from `start` to `end` to the route; false if there is none.
  virtual bool FindPath(Vector2 start, Vector2 end, bool append, Points& route);
  virtual void DoPathPreSmoothing(Points& route) const;
  // Adds the steps that lie on the segment up to route[index], the first `carryOver` tiles into it.
  // Gives how far into the next segment the next step lies.
  virtual float AddPathSteps(Points& steps, std::span<const Vector2> route, size_t index,
                             float carryOver) const;
  virtual Vector3 ModifyVelocity(Vector3 velocity, float /*deltaTime*/) { return velocity; }
  virtual bool DoTranslation(Vector3 velocity);

  bool HasPath() const { return hasPath_; }
  float PathLength() const { return static_cast<float>(path_.size()); }
  float TimeAlongPath() const { return timeAlongPath_; }
  Points& PendingRoute() { return route_; }  // empty without one

  float carSpeed_ = 0;     // [tiles/s]
  float driftFactor_ = 0;  // [tiles] it faces the way that the path runs so far ahead

 private:
  void ProcessNewPath();
  void FillInPath();
  bool ContinueAlongPath(float deltaTime);
  void FaceAlongPath(Vector3 velocity);

  bool ignoreWalls_ = false;
  Vector3 finalTargetPos_;

  Points route_;  // as found, not yet cut into steps
  bool routeIsPending_ = false;
  Points path_;
  bool hasPath_ = false;     // it may have one without points
  float timeAlongPath_ = 0;  // [steps]
};

}  // namespace vorn
