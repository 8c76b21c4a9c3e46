// Images as the bytes of a file.
#pragma once

#include <string>
#include <string_view>

#include "engine/drawing/textures/image.h"

namespace vorn {

// A PNG gives RGBA, a JPEG gives RGB. Throws std::runtime_error for anything else, for a damaged
// file and for too large a picture.
Image DecodeImage(std::string_view bytes);
// Of the size and format that decoding would give, for which the header is enough. Throws likewise.
Image BlankImageFor(std::string_view bytes);

std::string EncodePng(const Image& image);

}  // namespace vorn
