// The flight that one sees. The simulation moves a projectile in straight steps, ten a second; a
// path takes its model from muzzle to target in the same time, smoothly and in a shape of its own.
// Positions are in view space. A model flies tail up: its y points back along its way.
#pragma once

#include <vector>

#include "engine/scene/scene_object.h"
#include "foundation/math/vector2.h"
#include "records/forward.h"

namespace vorn {

class ProjectilePath {
 public:
  virtual ~ProjectilePath() = default;

  // Of a model that flies where `facing` looks.
  static Quaternion TailUp(Quaternion facing) { return facing * AngleAxis(-90, kViewRight); }

  bool dontApplyRotation = false;

  // Places the object. `flownSeconds` includes the time since the last tick, and is kept within the
  // total; a flight of no time is over.
  void Tick(SceneObject& object, float totalSeconds, float flownSeconds);
  virtual void UpdateTargetPosition(Vector3 /*end*/) {}

 protected:
  explicit ProjectilePath(Vector3 start) : position_(start) {}

  // `share` is of the whole flight, `step` of what was left of it at the last call.
  virtual Vector3 Next(Vector3 position, float share, float step) const = 0;

 private:
  Vector3 position_;
  float share_ = 0;
};

// It homes in on a target that moves.
class ProjectilePathStraight : public ProjectilePath {
 public:
  ProjectilePathStraight(Vector3 start, Vector3 end) : ProjectilePath(start), end_(end) {}
  void UpdateTargetPosition(Vector3 end) override { end_ = end; }

 protected:
  Vector3 Next(Vector3 position, float share, float step) const override;

 private:
  Vector3 end_;
};

// Half way it is `focusHeight` high. It follows its target over the ground; its heights stay.
class ProjectilePathParabolic : public ProjectilePathStraight {
 public:
  ProjectilePathParabolic(Vector3 start, Vector3 end, float focusHeight);

 private:
  Vector3 Next(Vector3 position, float share, float step) const override;

  float startHeight_, endHeight_;
  float bulge_;  // half way, above the straight line
};

// Up, along and down, with a wobble, to where its target stood at the launch.
class ProjectilePathRocket : public ProjectilePath {
 public:
  ProjectilePathRocket(Vector3 start, Vector3 end, const config::FlightPathRocket& shape,
                       float peakHeight);

 private:
  Vector3 Next(Vector3 position, float share, float step) const override;

  std::vector<Vector3> points_;  // about a unit apart
};

}  // namespace vorn
