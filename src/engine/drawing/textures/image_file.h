// Images as the bytes of a file.
#pragma once

#include <string>
#include <string_view>

#include "engine/drawing/textures/image.h"

namespace vorn {

// A PNG gives RGBA, a JPEG gives RGB. Throws std::runtime_error for anything else, for a damaged
// file and for too large a picture.
Image DecodeImage(std::string_view bytes);

struct ImageHeader {
  int width = 0;  // [pixels]
  int height = 0;
  PixelFormat format = PixelFormat::kRgba;
};
// What decoding would give, without the work and the memory. Throws likewise.
ImageHeader ReadImageHeader(std::string_view bytes);

std::string EncodePng(const Image& image);

}  // namespace vorn
