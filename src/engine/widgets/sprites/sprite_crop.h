// Which part of a picture fills a widget of another shape, so that what matters stays in view.
#pragma once

#include "foundation/math/rect.h"

namespace vorn {

// In texels from the picture's top left. `center` is what matters, in fractions from its bottom
// left; see Sprite for the height offset.
Rect CropToFill(Vector2 pictureSize, const Rect& center, Vector2 widgetTexels,
                float heightOffset = 0);

}  // namespace vorn
