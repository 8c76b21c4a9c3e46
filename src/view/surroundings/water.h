// Keeps a water surface moving: it scrolls three layers of its own copy of the renderer's material.
// The shader paints them, and so takes no textures.
#pragma once

#include "engine/drawing/materials/material.h"
#include "engine/scene/component.h"

namespace vorn {

class Water : public Component {
 public:
  void Declare(Settings& settings) override;

 private:
  struct Layer {
    PropertyName name;
    Vector2 speed = {};   // [texture units a second]
    Vector2 offset = {};  // between -1 and 1
  };

  void OnEnabled() override;
  void OnFrame() override;

  Layer albedo_{"_MainTex"}, waves_{"_WaveTex"}, foam_{"_FoamTex"};
  Vector2 tiling_{1, 1};
  float foamIntensity_ = 1;

  Handle<Material> material_;
};

}  // namespace vorn
