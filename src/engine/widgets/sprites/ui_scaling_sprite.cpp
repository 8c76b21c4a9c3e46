/*
 * Extends the sprite with cropping to fill, fitting in whole, cut corners and a baked mask.
 * ShownUv picks the texels, both for Fill and for ApplyMask, so a baked picture has the same crop
 * as a live one. ApplyMask stores the result together with the atlas, name and mode it was made
 * from, and Fill uses it only while these still match.
 */
#include "engine/widgets/sprites/ui_scaling_sprite.h"

#include "engine/templates/settings.h"
#include "engine/widgets/sprites/mask_baking.h"
#include "engine/widgets/sprites/sprite_crop.h"
#include "engine/widgets/ui_root.h"
#include "foundation/math/rounding.h"

namespace vorn {

void UIScalingSprite::SetMode(ScalingMode mode) {
  mode_ = mode;
  Resize();
}

void UIScalingSprite::SetCenter(const Rect& center) {
  center_ = center;
  Redraw();
}

// The mask's settings and the cut corners are not copied. A mask baked here stops showing by
// itself if the atlas, the name or the mode now differs.
void UIScalingSprite::CopySpriteFrom(const UIScalingSprite& source) {
  SetCenter(source.center_);
  SetMode(source.mode_);
  SetAtlas(source.GetAtlas());
  SetSprite(source.SpriteName());
}

// ---- Drawing ----

Rect UIScalingSprite::DrawingRect(const Rect& rect) const {
  const AtlasSprite* data = Data();
  if (mode_ != ScalingMode::kScaleToFit || !data) return Sprite::DrawingRect(rect);
  // The smaller scale lets all of it fit: 200 by 100 texels in a square of 100 become 100 by 50.
  // Even sizes keep the edges on whole units when the pivot is the centre.
  const float scale = std::min(rect.width / data->rect.width, rect.height / data->rect.height);
  const float width = RoundToEven(data->rect.width * scale);
  const float height = RoundToEven(data->rect.height * scale);
  const Vector2 pivot = FractionOf(GetPivot());
  return Sprite::DrawingRect({-pivot.x * width, -pivot.y * height, width, height});
}

Rect UIScalingSprite::ShownUv(const AtlasSprite& data, const Rect& rect) const {
  const Atlas& atlas = *GetAtlas();
  if (mode_ != ScalingMode::kScaleToFillAuto) return atlas.UvOf(Texels(data));
  // The crop counts from the picture's own corner, so the picture's place in the atlas is added
  // below.
  const Rect crop =
      CropToFill(data.rect.Size(), center_, rect.Size() / atlas.unitsPerTexel, HeightOffset());
  return atlas.UvOf({data.rect.x + crop.x, data.rect.y + crop.y, crop.width, crop.height});
}

void UIScalingSprite::Fill(WidgetGeometry& geometry, const Rect& rect) {
  const AtlasSprite* data = Data();
  if (IsMaskBaked()) {
    Quads(geometry).Add(DrawingRect(rect), {0, 0, 1, 1});
    // This must follow Quads(), which sets the atlas's texture. The uv above is that of a whole
    // texture, since the bake holds nothing but the shown part.
    geometry.texture = baked_->texture.get();
    return;
  }
  if (mode_ != ScalingMode::kScaleToFillAuto) {
    Sprite::Fill(geometry, rect);
  } else if (data && !rect.IsEmpty()) {
    Quads(geometry).Add(DrawingRect(rect), ShownUv(*data, rect));
    // The corners are told before they are cut: cutting adds vertices along the edges, which would
    // pass for corners.
    if (coloursAreRelativeUVs_) TellCorners(geometry);
  }
  if (data && cutCorners_ != Vector2()) Quads(geometry).CutCorners(rect, cutCorners_);
}

// Whatever lies right of the first vertex gets red, and whatever lies above it gets green, so this
// counts on the quad starting at its bottom left. The alpha stays the widget's, for fading.
void UIScalingSprite::TellCorners(WidgetGeometry& geometry) const {
  const Vector2 first = geometry.vertices.front().position;
  for (WidgetVertex& vertex : geometry.vertices) {
    vertex.color = {vertex.position.x > first.x ? 1.0f : 0, vertex.position.y > first.y ? 1.0f : 0,
                    0, GetColor().a};
  }
}

// ---- The mask ----

bool UIScalingSprite::IsMaskBaked() const {
  // Comparing here spares the setters from knowing about the bake. The atlas is tested by itself
  // because two empty handles would match. The centre isn't compared, so a new one shows after the
  // next ApplyMask().
  return baked_ && GetAtlas() && baked_->atlas == GetAtlas() && baked_->name == SpriteName() &&
         baked_->mode == mode_;
}

void UIScalingSprite::UnbakeMask() {
  baked_.reset();
  Redraw();
}

void UIScalingSprite::ApplyMask() {
  // The old bake goes first, so that each early return below leaves the plain picture.
  UnbakeMask();
  const AtlasSprite* data = Data();
  const Rect rect = LocalRect();
  if (!maskBaker_ || !data || !GetAtlas()->texture || rect.IsEmpty()) return;
  const Texture* mask = mask_;
  if (!mask && !maskAsset_.empty())
    mask = dynamic_cast<Texture*>(Service<Assets>().Find(maskAsset_));
  if (!mask) return;

  Rect uv = ShownUv(*data, rect);
  uv.y += maskOffset_;
  const UiRoot* root = UiRoot::Of(Object());
  // The bake is made in the window's pixels: 100 units at 1.5 pixels each give 150. Without a root
  // a unit counts as a pixel.
  const Vector2 pixels = rect.Size() * (root ? root->PixelsPerUnit() : 1);
  baked_ = Baked{UiMaskBakeUtil::Bake(*GetAtlas()->texture, uv, *mask, *maskBaker_, pixels),
                 GetAtlas(), SpriteName(), mode_};
}

void UIScalingSprite::Declare(Settings& settings) {
  Sprite::Declare(settings);
  settings.Add("mode", mode_);
  settings.Add("center", center_);
  settings.Add("cutCorners", cutCorners_);
  settings.Add("coloursAreRelativeUVs", coloursAreRelativeUVs_);
  settings.Add("mask", mask_);
  settings.Add("maskAsset", maskAsset_);
  settings.Add("maskBaker", maskBaker_);
  settings.Add("maskOffset", maskOffset_);
}

REGISTER_ELEMENT(UIScalingSprite, "scalingSprite");

}  // namespace vorn
