// Light that shines along its object's z. A camera is lit by one sun: of those that share a layer
// with it, the one that was enabled last.
#pragma once

#include <optional>

#include "engine/drawing/lights/lighting.h"
#include "engine/scene/component.h"
#include "engine/scene/layers.h"

namespace vorn {

class Sun : public Component {
 public:
  static const Sun* For(LayerMask seen);  // null if there is none

  Color color = kWhite;
  float intensity = 1;
  LayerMask layers;
  bool shadows = true;
  float softness = 0.06f;          // [units] over which their edges fade, at least
  float shadowDistance = 200;      // [units] from the camera; the less, the finer they are
  std::optional<Ambient> ambient;  // instead of the scene's, wherever it shines

  void Declare(Settings& settings) override;

 private:
  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace vorn
