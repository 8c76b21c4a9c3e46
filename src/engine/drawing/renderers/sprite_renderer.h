// A flat picture in the world, round its object, facing a camera that looks along the object's z.
// Its colour is the tint. Left out, its material is "materials/unlit".
#pragma once

#include "engine/drawing/renderers/renderer.h"
#include "engine/drawing/textures/texture.h"

namespace vorn {

class SpriteRenderer : public Renderer {
 public:
  Handle<const Texture> texture;  // without one, the material's
  Rect region{0, 0, 1, 1};        // of the texture, in its coordinates
  Vector2 size{1, 1};             // [units]

  void Submit(DrawList& list) override;
  void Declare(Settings& settings) override;

 private:
  BoundingBox LocalBounds() override;
  std::string_view DefaultMaterial() const override { return "materials/unlit"; }

  Properties properties_;
};

}  // namespace vorn
