#include "engine/drawing/textures/texture.h"

#include <algorithm>

#include "engine/drawing/textures/image_file.h"

namespace vorn {

REGISTER_ASSET(Texture, ".png");
REGISTER_ASSET(Texture, ".jpg");

Texture::Texture(TargetFormat format) : pixels_(), target_(format) {
  target_->width = std::clamp(format.width, 1, Image::kMaxSide);
  target_->height = std::clamp(format.height, 1, Image::kMaxSide);
}

Image& Texture::EditPixels() {
  MarkGpuCopyStale();
  return pixels_;
}

void Texture::ReadBytes(std::string_view bytes) {
  EditPixels() = DecodeImage(bytes);
  filter = TextureFilter::kMipmaps;
}

}  // namespace vorn
