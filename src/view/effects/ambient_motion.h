// Motion without any simulation behind it, for templates: parts that spin, wobble or circle.
#pragma once

#include "engine/scene/scene_object.h"

namespace vorn {

// Spins about the world's axes, however it is turned itself: <ConstantRotater delta="0 90 0"/>.
class ConstantRotater : public Component {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnFrame() override;

  Vector3 delta_;  // [degrees/s]
};

// Spins about an axis of its own.
class RandomRotater : public Component {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnFrame() override;

  Vector3 axis_ = kViewForward;
  float speed_ = 0.01f;  // [degrees/s]
  float angle_ = 0;      // [degrees]
};

// Swings to and fro about all three axes, once in 2π seconds, each with a random phase.
class RandomRotaterFull : public Component {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;
  void OnFrame() override;

  Vector3 amplitudes_{100, 200, 300};  // [degrees]
  Vector3 phases_;                     // [radians]
};

// Goes round in a level circle, about the place where it began: for the tip of a trail.
class VFXTrailExample : public Component {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnCreated() override { middle_ = Object().LocalPosition(); }
  void OnEnabled() override { OnFrame(); }
  void OnFrame() override;

  float mult_ = 1;      // [units] the radius
  float timeMult_ = 1;  // [radians/s]
  Vector3 middle_;      // in its parent's space, so that the circle goes along with that
};

}  // namespace vorn
