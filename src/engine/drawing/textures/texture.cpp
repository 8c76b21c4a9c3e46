/*
 * Holds pixels that may still be on their way from a decoder, beside the file's bytes that they
 * can be decoded from again. Where the decoder takes files, reading waits only for the header, so
 * the size is known while the rest is decoded. Editing cuts the tie to the file.
 */
#include "engine/drawing/textures/texture.h"

#include <algorithm>
#include <future>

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
  Image& pixels = pixels_.Get();
  file_.reset();
  return pixels;
}

void Texture::ForgetPixels() const {
  // A width other than the header's is a sign of the single pixel that a failed decoding leaves,
  // so that file isn't tried again.
  if (!file_ || pixels_.IsExpected() || Width() != expected_.width) return;
  pixels_.Get() = Image(1, 1);
  pixels_.Expect(std::async(std::launch::deferred, [file = file_] { return DecodeImage(*file); }),
                 Name());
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
  // Set only after EditPixels, which drops the file.
  file_ = std::make_shared<const std::string>(bytes);
  pixels_.Expect(decoder.Start([file = file_] { return DecodeImage(*file); }), Name());
}

}  // namespace vorn
