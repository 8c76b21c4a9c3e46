/*
 * Scrolls the texture offsets of three layers at speeds taken from the settings. OnEnabled fetches
 * the material and writes what stays constant, the tiling and the foam's intensity; OnFrame then
 * moves only the offsets, and does nothing without a material.
 */
#include "view/surroundings/water.h"

#include <cmath>

#include "engine/drawing/renderers/renderer.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"

namespace vorn {

REGISTER_COMPONENT(Water);

void Water::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("albedoSpeed", albedo_.speed);
  settings.Add("wavesSpeed", waves_.speed);
  settings.Add("foamSpeed", foam_.speed);
  settings.Add("foamIntensity", foamIntensity_);
  settings.Add("tiling", tiling_);
}

void Water::OnEnabled() {
  if (auto* renderer = Object().Get<Renderer>()) material_ = renderer->OwnMaterial();
  if (!material_) return;
  for (const Layer* layer : {&albedo_, &waves_, &foam_}) {
    material_->SetTextureScale(layer->name, tiling_);
  }
  if (material_->Has("_FoamIntensity")) material_->Set("_FoamIntensity", foamIntensity_);
}

void Water::OnFrame() {
  if (!material_) return;
  for (Layer* layer : {&albedo_, &waves_, &foam_}) {
    const auto [x, y] = layer->offset + layer->speed * SceneClock().DeltaTime();
    // Only the fraction is kept, so that the offset doesn't grow and lose precision. fmod keeps
    // the sign: 0.9 + 0.3 becomes 0.2, and -0.9 - 0.3 becomes -0.2.
    layer->offset = {std::fmod(x, 1.0f), std::fmod(y, 1.0f)};
    material_->SetTextureOffset(layer->name, layer->offset);
  }
}

}  // namespace vorn
