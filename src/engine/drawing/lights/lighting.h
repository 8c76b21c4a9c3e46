// The scene's service with the light that comes from no sun.
#pragma once

#include <vector>

#include "engine/drawing/materials/material.h"
#include "engine/drawing/textures/texture.h"

namespace vorn {

// What reaches a face that looks up, sideways and down. Flat light has all three alike.
struct Ambient {
  void Declare(Settings& settings);
  bool operator==(const Ambient&) const = default;

  Color sky{0.5f, 0.5f, 0.5f, 1};
  Color equator = sky;
  Color ground = sky;
  float intensity = 1;
};

struct Lighting {
  Ambient ambient;
  Handle<const Material> sky;                    // fills the picture of a camera that clears to it
  std::vector<Handle<const Texture>> lightmaps;  // see MeshRenderer::lightmap

  bool shadows = true;      // a low profile switches them off for all suns
  bool fineShadows = true;  // Drawing::Start says no where that is dear
};

}  // namespace vorn
