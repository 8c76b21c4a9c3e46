// The engine has one set of lightmaps, ambient light and sky. A scene that is shown over another
// brings its own in a canister on its root, and the set before it comes back when it goes. No scene
// of the demo has one.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/drawing/lights/lighting.h"
#include "engine/scene/component.h"

namespace vorn {

// Of several that are enabled the latest wins.
class LightmapCanister : public Component {
 public:
  // Where a renderer's light lies; see MeshRenderer::lightmap.
  struct MeshLightmapData {
    void Declare(Settings& settings);

    std::string rendererPath;  // from the canister's object; empty for that itself
    int32_t lightmapIndex = 0;
    Vector4 lightmapScaleOffset{1, 1, 0, 0};
  };

  void Declare(Settings& settings) override;

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void Deploy() const;

  std::vector<Handle<const Texture>> lightmaps_;
  std::vector<MeshLightmapData> meshes_;
  // Without one of these, that stays as it is.
  std::optional<Ambient> ambient_;
  Handle<const Material> skybox_;
};

// Keeps what was in force before the canister on its object, which adds it.
class LightmapSaver : public Component {
 public:
  void Capture();  // unless it has yet to give back what it has

  // For who hides a scene and shows it again later: meanwhile nothing is captured or given back.
  bool haltCaptureDeploy = false;

 private:
  void OnEnabled() override { Capture(); }
  void OnDisabled() override;

  std::optional<Lighting> saved_;
};

}  // namespace vorn
