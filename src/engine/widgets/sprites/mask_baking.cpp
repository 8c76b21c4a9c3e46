/*
 * Draws a picture through a masking material into a borrowed target and reads the result back as a
 * texture of its own.
 */
#include "engine/widgets/sprites/mask_baking.h"

#include <algorithm>

#include "engine/drawing/drawing.h"
#include "engine/drawing/textures/target_pool.h"
#include "engine/scene/scene.h"
#include "foundation/math/rounding.h"

namespace vorn::UiMaskBakeUtil {

std::unique_ptr<Texture> Bake(const Texture& picture, const Rect& uv, const Texture& mask,
                              const Material& baker, Vector2 size) {
  // The settings go into a copy, so the caller's material stays as it was.
  const std::unique_ptr<Material> material = baker.Copy();
  material->Set("_MaskTex", &mask);
  material->Set("_SpriteUVRect", Vector4{uv.x, uv.y, uv.width, uv.height});
  // A size of 0.3 rounds to 0 and becomes 1, as a target needs at least one pixel.
  const auto side = [](float pixels) { return std::clamp(RoundToInt(pixels), 1, Image::kMaxSide); };
  const auto target =
      Service<TargetPool>().Borrow({side(size.x), side(size.y), TargetFormat::Holds::kColor});
  Drawing& drawing = Service<Drawing>();
  drawing.Copy(picture, *target, material.get());
  // Read back because the target is only borrowed, while the caller keeps the result.
  auto baked = std::make_unique<Texture>(drawing.ReadBack(*target));
  baked->SetName(picture.Name() + "_masked_" + mask.Name());
  return baked;
}

std::unique_ptr<Texture> ApplyMask(const Texture* picture, const Texture* mask,
                                   const Material* baker) {
  if (!picture || !mask || !baker) return nullptr;
  // The whole picture at its own size.
  return Bake(*picture, {0, 0, 1, 1}, *mask, *baker, picture->Size());
}

}  // namespace vorn::UiMaskBakeUtil
