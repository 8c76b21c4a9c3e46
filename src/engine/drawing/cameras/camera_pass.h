// One view of one camera: culls the renderers, draws the sun's shadows, the sky and the rest.
//
// It gives shaders worldToClip, clipToWorld, cameraPosition, time [s], towardsSun, sunColor,
// ambientSky, ambientEquator and ambientGround; and with the keyword SHADOWS shadowMap,
// worldToShadow and shadowTexel (x in the map's coordinates, y in units), perhaps with
// FINE_SHADOWS.
#pragma once

#include <array>
#include <memory>
#include <vector>

#include "engine/drawing/renderers/draw_list.h"
#include "engine/drawing/textures/texture.h"

namespace vorn {

class Renderer;
class Sun;

class CameraPass {
 public:
  void Run(Gpu& gpu, const Camera& camera, const Texture& target, const Properties& globals);

 private:
  struct Caster {
    Renderer* renderer;
    BoundingBox bounds;
  };

  void Collect(const Camera& camera, bool withCasters);
  void SetLight(const Sun* sun);
  bool DrawShadows(Gpu& gpu, const Camera& camera, const Sun& sun, const Properties& globals);

  // All these keep their memory from frame to frame.
  DrawList seen_, casting_;
  std::vector<Caster> casters_;
  BoundingBox seenBounds_;
  Properties properties_, shadowProperties_;
  Handle<const Material> shadowMaterial_;
  std::unique_ptr<Texture> shadowMap_;
};

// One quad from -1 to 1, with UVs from 0 to 1.
void DrawOverViewport(Gpu& gpu, const Shader& shader,
                      const std::array<const Properties*, 4>& properties);

}  // namespace vorn
