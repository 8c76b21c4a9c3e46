// Draws a picture through a mask once, so that showing it costs no more than any other.
#pragma once

#include <memory>

#include "engine/drawing/materials/material.h"
#include "engine/drawing/textures/texture.h"
#include "foundation/math/rect.h"

namespace vorn::UiMaskBakeUtil {

// The part `uv` of the picture, at that size [pixels]. The baker's shader gets _MainTex, _MaskTex
// and _SpriteUVRect. Without drawing, the result is transparent.
std::unique_ptr<Texture> Bake(const Texture& picture, const Rect& uv, const Texture& mask,
                              const Material& baker, Vector2 size);

// All of the picture, at its own size. Nothing if one of the three is missing.
std::unique_ptr<Texture> ApplyMask(const Texture* picture, const Texture* mask,
                                   const Material* baker);

}  // namespace vorn::UiMaskBakeUtil
