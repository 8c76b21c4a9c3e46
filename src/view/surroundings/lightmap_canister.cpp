/*
 * Puts a scene's baked light into the engine's shared lighting and hands the former light back
 * later. On enabling, the saver on the same object must capture before Deploy overwrites; on
 * disabling, the canister clears its lightmaps and the saver then restores lightmaps, ambient
 * light and sky.
 */
#include "view/surroundings/lightmap_canister.h"

#include "engine/drawing/renderers/mesh_renderer.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "foundation/logging/logger.h"

namespace vorn {
namespace {

constexpr int32_t kSeveralCanistersWarning = 26;

struct CanisterInForce {
  Handle<LightmapCanister> canister;
};

}  // namespace

REGISTER_COMPONENT(LightmapCanister);

void LightmapCanister::MeshLightmapData::Declare(Settings& settings) {
  settings.Add("rendererPath", rendererPath);
  settings.Add("lightmapIndex", lightmapIndex);
  settings.Add("lightmapScaleOffset", lightmapScaleOffset);
}

void LightmapCanister::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("lightmap", lightmaps_);
  settings.Add("mesh", meshes_);
  settings.Add("ambient", ambient_);
  settings.Add("skybox", skybox_);
}

void LightmapCanister::OnEnabled() {
  Handle<LightmapCanister>& current = Service<CanisterInForce>().canister;
  if (current) {
    Logger::Warn(kSeveralCanistersWarning,
                 "Detected multiple lightmap canisters in the same scene:",
                 current->Object().Path(), "and", Object().Path());
  }
  current = this;
  // A saver that is there already would wake only after this call.
  Object().GetOrAdd<LightmapSaver>().Capture();
  Deploy();
}

void LightmapCanister::OnDisabled() {
  Handle<LightmapCanister>& current = Service<CanisterInForce>().canister;
  // A canister that was replaced by a later one must not clear the lightmaps of that one.
  if (current && current != this) return;
  current = nullptr;
  Service<Lighting>().lightmaps.clear();
}

void LightmapCanister::Deploy() const {
  Lighting& lighting = Service<Lighting>();
  // Replaced even by an empty list, unlike the ambient light and the sky.
  lighting.lightmaps = lightmaps_;
  if (ambient_) lighting.ambient = *ambient_;
  if (skybox_) lighting.sky = skybox_;
  for (const auto& [path, index, scaleOffset] : meshes_) {
    // Paths that lead to no object, or to one without a mesh renderer, are passed over silently.
    const SceneObject* object = path.empty() ? &Object() : Object().FindChild(path);
    if (auto* renderer = object ? object->Get<MeshRenderer>() : nullptr) {
      renderer->lightmap = index;
      renderer->lightmapScaleOffset = scaleOffset;
    }
  }
}

void LightmapSaver::Capture() {
  // What is saved already must stay: a saver enabled after Deploy would otherwise take the
  // canister's own light for the former one.
  if (!haltCaptureDeploy && !saved_) saved_ = Service<Lighting>();
}

// After the canister's, since it is the later component.
void LightmapSaver::OnDisabled() {
  if (haltCaptureDeploy || !saved_) return;
  Lighting& lighting = Service<Lighting>();
  // Just the three things that a canister may change go back; the rest of the lighting keeps its
  // present values.
  lighting.lightmaps = saved_->lightmaps;
  lighting.ambient = saved_->ambient;
  lighting.sky = saved_->sky;
  // Makes room for the next Capture.
  saved_.reset();
}

}  // namespace vorn
