// Several pictures as one.
#pragma once

#include <cstring>

#include "engine/drawing/textures/image.h"

namespace vorn {

// Of the same format. The place counts in pictures of that size, from the sheet's top left.
inline void PasteIntoSheet(Image& sheet, const Image& picture, int column, int row) {
  const int bottom = sheet.height - (row + 1) * picture.height;
  for (int y = 0; y < picture.height; ++y) {
    std::memcpy(sheet.PixelBytes(column * picture.width, bottom + y), picture.PixelBytes(0, y),
                picture.width * picture.BytesPerPixel());
  }
}

}  // namespace vorn
