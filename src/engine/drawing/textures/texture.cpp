#include "engine/drawing/textures/texture.h"

#include <algorithm>

#include "engine/assets/decoder.h"
#include "engine/scene/scene.h"

namespace vorn {

REGISTER_ASSET(Texture, ".png");
REGISTER_ASSET(Texture, ".jpg");

Texture::Texture(TargetFormat format) : pixels_(Image()), target_(format) {
  target_->width = std::clamp(format.width, 1, Image::kMaxSide);
  target_->height = std::clamp(format.height, 1, Image::kMaxSide);
}

int Texture::Width() const {
  if (target_) return target_->width;
  return pixels_.IsExpected() ? expected_.width : Pixels().width;
}

int Texture::Height() const {
  if (target_) return target_->height;
  return pixels_.IsExpected() ? expected_.height : Pixels().height;
}

Image& Texture::EditPixels() {
  MarkGpuCopyStale();
  return pixels_.Get();
}

void Texture::ReadBytes(std::string_view bytes) {
  filter = TextureFilter::kMipmaps;
  Decoder& decoder = Service<Decoder>();
  if (!decoder.takesFiles) {
    EditPixels() = DecodeImage(bytes);
    return;
  }
  expected_ = ReadImageHeader(bytes);
  EditPixels() = Image(1, 1);  // what stays if the rest of the file is damaged
  pixels_.Expect(decoder.Start([file = std::string(bytes)] { return DecodeImage(file); }), Name());
}

}  // namespace vorn
