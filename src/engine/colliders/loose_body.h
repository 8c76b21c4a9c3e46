// An object that drifts when it is pushed. It doesn't fall, turn or bump into anything.
// No model of the demo has one.
#pragma once

#include "engine/scene/component.h"
#include "foundation/math/vector3.h"

namespace vorn {

class LooseBody : public Component {
 public:
  void Push(Vector3 velocityChange) { velocity += velocityChange; }

  Vector3 velocity;  // [units/s] in the world
  float drag = 1;    // [1/s]

  void Declare(Settings& settings) override;

 private:
  void OnFrame() override;
};

}  // namespace vorn
