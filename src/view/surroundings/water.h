// Keeps a water surface moving: it scrolls three layers of its own copy of the renderer's material.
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
    Handle<const Texture> texture = {};
    Vector2 speed = {};   // [texture units a second]
    Vector2 offset = {};  // between -1 and 1
  };

  void OnEnabled() override;
  void OnFrame() override;
  void CopyToMaterial() const;

  Layer albedo_{"_MainTex"}, waves_{"_WaveTex"}, foam_{"_FoamTex"};
  Vector2 tiling_{1, 1};
  Handle<const Texture> skyTexture_;
  float waveIntensity_ = 1, foamIntensity_ = 1, skyIntensity_ = 0, opacity_ = 1;

  Handle<Material> material_;
};

}  // namespace vorn
