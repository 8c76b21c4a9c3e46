// A whole texture as a widget, <picture texture="art/banner"/>: a loaded one, or a camera's target.
// Unless it is told otherwise a texel is a unit, and it keeps its shape.
#pragma once

#include "engine/drawing/materials/material.h"
#include "engine/drawing/textures/texture.h"
#include "engine/widgets/widget.h"

namespace vorn {

class Picture : public Widget {
 public:
  Texture* GetTexture() const { return texture_; }
  void SetTexture(Texture* texture);  // with none, or once it is destroyed, nothing shows
  void SetGrey(bool grey);
  void MakePixelPerfect();

  void Declare(Settings& settings) override;

 protected:
  float NaturalWidth() const override;
  float NaturalHeight(float width) const override;
  bool IsElastic() const override { return !texture_; }
  void Fill(WidgetGeometry& geometry, const Rect& rect) override;
  bool IsStale() const override { return !texture_ && !Geometry().vertices.empty(); }

 private:
  Handle<Texture> texture_;
  Handle<Material> material_;
  Rect uv_{0, 0, 1, 1};
  bool grey_ = false;
};

}  // namespace vorn
