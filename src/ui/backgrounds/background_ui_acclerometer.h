// Makes its widget a little larger than the screen, and lets it drift against the device's tilt.
#pragma once

#include <optional>

#include "engine/scene/scene_object.h"
#include "foundation/math/vector2.h"

namespace vorn {

class BackgroundUIAcclerometer : public Component {
 public:
  // Of both the growth and the drift, from 0 to 1. At 0 the present tilt becomes the level one.
  void SetMultiplier(float multiplier);

  void Declare(Settings& settings) override;
  void OnRead(Reading& reading) override;

 private:
  void OnEnabled() override;
  void OnFrame() override;
  void ResetInput();
  void Place();

  std::optional<Vector2> baseSize_;  // [units] instead of the screen's
  float boundScale_ = 0.03f;         // the share of the screen that it grows by on each side
  float accelSensitivity_ = 4;       // [1/g]
  float multiplier_ = 1;

  Vector3 smoothedAcceleration_;  // [g]
  Vector2 tilt_;                  // each from -1 to 1
};

}  // namespace vorn
