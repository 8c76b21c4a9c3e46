// A picture that shaders read: a .png or .jpg file, pixels made at run time, or a target that is
// drawn into. Its coordinates go from 0 to 1, v upwards.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/assets/asset.h"
#include "engine/assets/decoded.h"
#include "engine/drawing/gpu/gpu_copy.h"
#include "engine/drawing/textures/image.h"
#include "engine/drawing/textures/image_file.h"
#include "foundation/math/vector2.h"

namespace vorn {

struct TargetFormat {
  enum class Holds { kColor, kColorAndDepth, kShadows };

  bool operator==(const TargetFormat&) const = default;

  int width = 1;  // [pixels]
  int height = 1;
  Holds holds = Holds::kColorAndDepth;
  int samples = 1;  // for each pixel; more make edges smooth
};

// With mipmaps it stays calm when it is drawn much smaller than it is.
enum class TextureFilter { kNearest, kLinear, kMipmaps };
enum class TextureWrap { kClamp, kRepeat };

class Texture : public Asset, public CopiedToGpu {
 public:
  Texture() = default;  // one transparent pixel
  explicit Texture(Image pixels) : pixels_(std::move(pixels)) {}
  explicit Texture(TargetFormat format);  // a target, transparent at first

  // Known at once, also while a file is still being decoded.
  int Width() const;
  int Height() const;
  Vector2 Size() const { return {static_cast<float>(Width()), static_cast<float>(Height())}; }
  const std::optional<TargetFormat>& Target() const { return target_; }

  // A target has none; see Drawing::ReadBack.
  const Image& Pixels() const { return pixels_.Get(); }
  // To change or replace them. Ask again for each change: the next drawing takes them as they are.
  Image& EditPixels();
  // For whoever has a copy: those of a file go, and are decoded anew if somebody asks for them.
  void ForgetPixels() const;

  TextureFilter filter = TextureFilter::kLinear;  // a file's has mipmaps
  TextureWrap wrap = TextureWrap::kClamp;         // a shader may say that it repeats
  bool halved = false;  // the Gpu gets it at half its size, which takes a quarter of the memory

  void ReadBytes(std::string_view bytes) override;

 private:
  mutable Decoded<Image> pixels_{Image(1, 1)};
  std::shared_ptr<const std::string> file_;  // what they can be decoded from again
  ImageHeader expected_;
  std::optional<TargetFormat> target_;
};

}  // namespace vorn
