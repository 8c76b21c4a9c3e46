/*
 * Draws the shared unit quad, stretched to `size` at the object's pose, with a region of a texture
 * if it has one.
 */
#include "engine/drawing/renderers/sprite_renderer.h"

#include "engine/drawing/meshes/unit_quad.h"
#include "engine/templates/settings.h"

namespace vorn {

REGISTER_COMPONENT(SpriteRenderer);

BoundingBox SpriteRenderer::LocalBounds() {
  return BoundingBox::Around({}, {std::abs(size.x), std::abs(size.y), 0});
}

void SpriteRenderer::Submit(DrawList& list) {
  Draw draw = DrawOf(Service<UnitQuad>());
  draw.pose = draw.pose * Matrix4::Pose({}, {}, ToVector3(size, 1));
  if (texture) {
    properties_.Store(kMainTexture, texture);
    // Scale, then offset: a region at x 0.5 of width 0.5 and full height gives {0.5, 1, 0.5, 0}.
    properties_.Set(TilingOf(kMainTexture),
                    Vector4{region.width, region.height, region.x, region.y});
    draw.properties = &properties_;
  }
  list.Add(draw);
}

void SpriteRenderer::Declare(Settings& settings) {
  Renderer::Declare(settings);
  settings.Add("texture", texture);
  settings.Add("region", region);
  settings.Add("size", size);
}

}  // namespace vorn
