/*
 * Shows one texture as a single quad, with the look that Greying gives it. What can change the
 * size asks for a new layout, and greying asks just for a new drawing.
 */
#include "engine/widgets/sprites/picture.h"

#include "engine/templates/settings.h"
#include "engine/widgets/sprites/greying.h"

namespace vorn {

void Picture::SetTexture(Texture* texture) {
  texture_ = texture;
  Resize();
}

void Picture::SetGrey(bool grey) {
  grey_ = grey;
  Redraw();
}

void Picture::MakePixelPerfect() {
  if (texture_) SetSize(texture_->Width(), texture_->Height());
}

// A fixed height sets the width by the texture's shape: 200 by 100 texels at a height of 50 give
// 100. A negative fixed height counts as none.
float Picture::NaturalWidth() const {
  if (!texture_) return 0;
  const auto [width, height] = texture_->Size();
  return FixedHeight() >= 0 ? FixedHeight() * width / height : width;
}

float Picture::NaturalHeight(float width) const {
  return texture_ ? width * texture_->Height() / texture_->Width() : 0;
}

void Picture::Fill(WidgetGeometry& geometry, const Rect& rect) {
  if (!texture_) return;
  geometry.texture = texture_;
  geometry.material = material_;
  const auto [color, ink] = Greying::LookOf(grey_, GetColor());
  geometry.AddQuad(rect, uv_, color, ink);
}

void Picture::Declare(Settings& settings) {
  Widget::Declare(settings);
  settings.Add("texture", texture_);
  settings.Add("material", material_);
  settings.Add("uv", uv_);
  settings.Add("grey", grey_);
}

REGISTER_ELEMENT(Picture, "picture");

}  // namespace vorn
