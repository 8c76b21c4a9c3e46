#include "view/surroundings/water.h"

#include <cmath>

#include "engine/drawing/renderers/renderer.h"
#include "engine/drawing/textures/texture.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"

namespace vorn {

REGISTER_COMPONENT(Water);

void Water::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("albedo", albedo_.texture);
  settings.Add("albedoSpeed", albedo_.speed);
  settings.Add("waveNormals", waves_.texture);
  settings.Add("wavesSpeed", waves_.speed);
  settings.Add("waveIntensity", waveIntensity_);
  settings.Add("foam", foam_.texture);
  settings.Add("foamSpeed", foam_.speed);
  settings.Add("foamIntensity", foamIntensity_);
  settings.Add("skyTexture", skyTexture_);
  settings.Add("skyIntensity", skyIntensity_);
  settings.Add("tiling", tiling_);
  settings.Add("opacity", opacity_);
}

void Water::OnEnabled() {
  if (auto* renderer = Object().Get<Renderer>()) material_ = renderer->OwnMaterial();
  if (material_) CopyToMaterial();
}

void Water::CopyToMaterial() const {
  const auto set = [this](PropertyName name, auto value) {
    if (material_->Has(name)) material_->Set(name, value);
  };
  for (const Layer* layer : {&albedo_, &waves_, &foam_}) {
    set(layer->name, layer->texture.Get());
    material_->SetTextureScale(layer->name, tiling_);
  }
  set("_SkyTex", skyTexture_.Get());
  set("_WaveIntensity", waveIntensity_);
  set("_FoamIntensity", foamIntensity_);
  set("_SkyIntensity", skyIntensity_);
  set("_Opacity", opacity_);
}

void Water::OnFrame() {
  if (!material_) return;
  for (Layer* layer : {&albedo_, &waves_, &foam_}) {
    const auto [x, y] = layer->offset + layer->speed * SceneClock().DeltaTime();
    layer->offset = {std::fmod(x, 1.0f), std::fmod(y, 1.0f)};
    material_->SetTextureOffset(layer->name, layer->offset);
  }
}

}  // namespace vorn
