/*
 * Looks a name up in an atlas and lays the picture over the widget's rectangle, stretched, sliced
 * or tiled. Fill takes the place from DrawingRect and the texels from Texels, then lets
 * SpriteQuads add the quads, flip them and cut them by the fill amount. Data() repeats the lookup
 * whenever it is needed, so no pointer into the atlas is kept between calls.
 */
#include "engine/widgets/sprites/sprite.h"

#include <fmt/format.h>

#include <utility>

#include "engine/templates/setting_mistake.h"
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/greying.h"
#include "foundation/math/rounding.h"

namespace vorn {

void Sprite::SetAtlas(Atlas* atlas) {
  atlas_ = atlas;
  Resize();
}

void Sprite::SetSprite(std::string name) {
  if (name == name_) return;
  name_ = std::move(name);
  Resize();
}

void Sprite::MakePixelPerfect() {
  if (Data()) SetSize(RoundToInt(NativeSize().x), RoundToInt(NativeSize().y));
}

void Sprite::SetType(Type type) {
  type_ = type;
  Resize();
}

// The exchange stores the new value and hands back the old one, so setting the same value again
// costs no redraw.
void Sprite::SetGrey(bool grey) {
  if (std::exchange(grey_, grey) != grey) Redraw();
}

void Sprite::SetFillAmount(float amount) {
  if (std::exchange(fillAmount_, amount) != amount) Redraw();
}

// ---- Its size ----

Vector2 Sprite::NativeSize() const {
  const AtlasSprite* data = Data();
  return data ? data->rect.Size() * atlas_->unitsPerTexel : Vector2();
}

// The atlas gives borders in texels, and this turns them into units. It is empty for the other
// types, so callers can compare it with Insets() instead of asking for the type.
Insets Sprite::Border() const {
  const AtlasSprite* data = Data();
  if (!data || type_ != Type::kSliced) return {};
  const auto [left, top, right, bottom] = data->border;
  const float scale = atlas_->unitsPerTexel;
  return {left * scale, top * scale, right * scale, bottom * scale};
}

// The test of Data() also guards the natural sizes: without a sprite the native size is zero, and
// they would divide by it.
bool Sprite::KeepsShape() const {
  return Data() && type_ != Type::kTiled && Border() == Insets();
}

float Sprite::NaturalWidth() const {
  const Vector2 native = NativeSize();
  return KeepsShape() && FixedHeight() >= 0 ? FixedHeight() * native.x / native.y : native.x;
}

float Sprite::NaturalHeight(float width) const {
  const Vector2 native = NativeSize();
  return KeepsShape() ? width * native.y / native.x : native.y;
}

// ---- Drawing ----

Rect Sprite::DrawingRect(const Rect& rect) const {
  // The region's fractions run over the rectangle less its borders, and the borders are added to
  // the far end again, so that they always have room. At a width of 100 with borders of 10 and 10,
  // a region from 0 to 0.5 is 0.5 * 80 + 20 = 60 wide.
  const Vector2 ends = Border().Sum();
  const Rect travel{rect.x, rect.y, rect.width - ends.x, rect.height - ends.y};
  return Rect::Between(PointOf(travel, drawRegion_.Min()),
                       PointOf(travel, drawRegion_.Max()) + ends);
}

Rect Sprite::Texels(const AtlasSprite& data) const {
  return {data.rect.x, data.rect.y + heightOffset_, data.rect.width,
          data.rect.height + heightOffset_};
}

SpriteQuads Sprite::Quads(WidgetGeometry& geometry) const {
  geometry.texture = atlas_->texture;
  geometry.material = atlas_->material;
  const auto [color, ink] = Greying::LookOf(grey_, GetColor());
  return SpriteQuads(geometry, color, ink);
}

void Sprite::Fill(WidgetGeometry& geometry, const Rect& rect) {
  const AtlasSprite* data = Data();
  if (!data) return;
  const Rect drawn = DrawingRect(rect), texels = Texels(*data), uv = atlas_->UvOf(texels);
  SpriteQuads quads = Quads(geometry);
  if (type_ == Type::kTiled) {
    quads.AddTiled(drawn, uv, NativeSize());
  } else if (Border() == Insets()) {
    quads.Add(drawn, uv);
  } else {
    const auto [left, top, right, bottom] = data->border;
    const Rect middle = Inset(texels, {left, bottom, right, top});  // y is down here
    quads.AddSliced(drawn, Border(), uv, atlas_->UvOf(middle));
  }
  // Flipping comes before cutting, so that the fill keeps its direction on the screen: a flipped
  // sprite that is a quarter full to the right still shows on the left.
  quads.Flip(drawn, flipX_, flipY_);
  quads.Cut(drawn, fillDirection_, fillAmount_);
}

// Geometry that was already built goes stale when the atlas is gone or has another texture or
// material than at the last Fill.
bool Sprite::IsStale() const {
  const WidgetGeometry& drawn = Geometry();
  return !drawn.vertices.empty() &&
         (!atlas_ || drawn.texture != atlas_->texture || drawn.material != atlas_->material);
}

void Sprite::Declare(Settings& settings) {
  Widget::Declare(settings);
  settings.Add("atlas", atlas_);
  settings.Add("sprite", name_);
  settings.Add("type", type_);
  settings.Add("grey", grey_);
  settings.Add("flipX", flipX_);
  settings.Add("flipY", flipY_);
  settings.Add("heightOffset", heightOffset_);
  settings.Add("fillAmount", fillAmount_);
  settings.Add("fillDirection", fillDirection_);
  settings.Add("drawRegion", drawRegion_);
}

// An empty name is no mistake, as LacksSprite() lets it pass. The message tells a name that the
// atlas lacks from a missing atlas.
void Sprite::OnRead(Reading& /*reading*/) {
  if (!LacksSprite()) return;
  throw SettingMistake("sprite",
                       atlas_ ? fmt::format("\"{}\" has no sprite \"{}\"", atlas_->Name(), name_)
                              : fmt::format("the sprite \"{}\" needs an atlas", name_));
}

REGISTER_ELEMENT(Sprite, "sprite");

}  // namespace vorn
