/*
 * Prepares a base's scenery on its first frame and hangs weather-like or other effects under its
 * object. Setup draws them from the config's tree, SpawnEnvironmentalEffects takes a given list
 * instead; both go through SpawnEnvironmentalEffect, which records what it made in effects_. That
 * list is what a later Setup checks and what a replacement destroys.
 */
#include "view/surroundings/canvas_background_settings.h"

#include "content/device/vorn_device.h"
#include "content/loading/resource_loader.h"
#include "engine/drawing/lights/sun.h"
#include "engine/drawing/renderers/mesh_renderer.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "foundation/collections/drop_table.h"
#include "records/config/ui.h"
#include "records/config/view.h"

namespace vorn {
namespace {

using Effect = config::EnvironmentalEffectTemplate;

const Effect* PickByWeight(const std::vector<Effect>& effects) {
  // The table holds pointers into the config's list, so a draw gives a pointer to a pointer, or
  // null when there is nothing to draw from.
  std::vector<const Effect*> choices;
  for (const Effect& effect : effects) choices.push_back(&effect);
  const DropTable table(choices, [](const Effect* effect) { return effect->spawnChance; });
  const auto* picked = table.Evaluate(
      [](int32_t min, int32_t max) { return Scene::Current().chance.Range(min, max); });
  return picked ? *picked : nullptr;
}

}  // namespace

REGISTER_COMPONENT(CanvasBackgroundSettings);

void CanvasBackgroundSettings::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("cameraBoundsCenter", boundsCenter_);
  settings.Add("cameraBoundsExtents", boundsExtents_);
  settings.Add("spawnPrefab", spawnPrefab_);
}

void CanvasBackgroundSettings::OnFirstFrame() {
  // This comes first, so that the renderers and suns of the spawned object are adjusted below as
  // well. What is added after the first frame keeps its own settings.
  if (spawnPrefab_) spawnPrefab_->Instantiate(&Object());
  for (auto* renderer : Object().GetAllInChildren<MeshRenderer>()) renderer->castsShadows = false;
  const bool shadows = Service<VornDevice>().shadowsLOD > ELODLevel::Low;
  for (Sun* sun : Object().GetAllInChildren<Sun>()) sun->shadows = shadows;
}

void CanvasBackgroundSettings::Setup(const config::CanvasConfig& canvas) {
  if (!effects_.empty()) return;
  // Goes down one branch: a pick at the top, then one among its own sub-effects, until a level
  // yields none. With picks at two levels, two effects are spawned side by side under this object.
  for (const Effect* effect = PickByWeight(canvas.environmentalEffects); effect;
       effect = PickByWeight(effect->subEnvironmentalEffects)) {
    SpawnEnvironmentalEffect(effect->vfxPrefab());
  }
}

void CanvasBackgroundSettings::SpawnEnvironmentalEffects(
    std::span<const config::MavelAsset* const> assets) {
  for (SceneObject* effect : effects_) {
    if (effect) effect->Destroy();
  }
  effects_.clear();
  for (const config::MavelAsset* asset : assets) SpawnEnvironmentalEffect(asset);
}

void CanvasBackgroundSettings::SpawnEnvironmentalEffect(const config::MavelAsset* asset) {
  // An asset that doesn't load adds no entry. If none loads, effects_ stays empty and the next
  // Setup draws anew.
  if (const auto* effect = Service<ResourceLoader>().Load<ObjectTemplate>(asset)) {
    effects_.emplace_back(&effect->Instantiate(&Object()));
  }
}

}  // namespace vorn
