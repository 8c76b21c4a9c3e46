// Coloured noise, different each time. Nobody needs it yet.
#pragma once

#include "engine/drawing/textures/image.h"

namespace vorn {

// The pixels for a Texture: 128 by 128, RGBA.
Image GenerateRandomTexture();

}  // namespace vorn
