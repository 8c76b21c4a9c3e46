/*
 * Makes textures from a link's colour picture and its optional grey mask, and atlases that let a
 * sprite show a texture. The work is split so that DecodingOf gathers all it needs from the link,
 * the config and the device, and what it returns only computes pixels. TextureOf then makes the
 * texture from them. On weak devices a picture with a mask is made smaller while the two are
 * combined.
 */
#include "content/images/texture_utils.h"

#include <algorithm>
#include <cmath>
#include <filesystem>

#include "config/access/config.h"
#include "content/bundles/resource_link.h"
#include "content/device/vorn_device.h"
#include "content/loading/resource_loader.h"
#include "engine/drawing/textures/image_file.h"
#include "engine/scene/scene.h"
#include "engine/widgets/sprites/atlas.h"
#include "foundation/logging/logger.h"

namespace vorn {
namespace {

// Which of `from` pixels the one at `index` of `to` covers; at least one.
std::pair<int, int> Covered(int index, int to, int from) {
  // The second number is exclusive. Reducing 5 pixels to 2 gives {0, 2} and {2, 5}. Enlarging 2 to
  // 4 would give the first pixel the empty range {0, 0}; the maximum makes it {0, 1}, without
  // which Resized would divide by zero.
  const int first = index * from / to;
  return {first, std::max(first + 1, (index + 1) * from / to)};
}

// Each pixel is the mean of those that it covers.
Image Resized(const Image& image, int width, int height) {
  if (image.width == width && image.height == height) return image;
  Image resized(width, height, image.format);
  const int channels = image.BytesPerPixel();
  uint8_t* out = resized.bytes.data();
  for (int y = 0; y < height; ++y) {
    const auto [bottom, top] = Covered(y, height, image.height);
    for (int x = 0; x < width; ++x) {
      const auto [left, right] = Covered(x, width, image.width);
      int64_t sums[4] = {};
      for (int row = bottom; row < top; ++row) {
        const uint8_t* in = image.PixelBytes(left, row);
        // The channels of a row are interleaved, so the remainder picks the sum that a byte
        // belongs to.
        for (int i = 0; i < (right - left) * channels; ++i) sums[i % channels] += in[i];
      }
      // The division rounds down: the mean of 1 and 2 is 1.
      for (int i = 0; i < channels; ++i) *out++ = sums[i] / ((right - left) * (top - bottom));
    }
  }
  return resized;
}

Image Combined(const Image& colour, const Image& alpha, float scale) {
  // Rounded up, so a side of 5 at 0.5 gives 3, and a side of 1 stays 1 instead of vanishing.
  Image result(static_cast<int>(std::ceil(colour.width * scale)),
               static_cast<int>(std::ceil(colour.height * scale)));
  const Image colours = Resized(colour, result.width, result.height);
  // The mask may differ in size from the colours; it is stretched to the same result, so that one
  // loop can walk both.
  const Image alphas = Resized(alpha, result.width, result.height);
  const int colourStep = colours.BytesPerPixel(), alphaStep = alphas.BytesPerPixel();
  const uint8_t* rgb = colours.bytes.data();
  const uint8_t* mask = alphas.bytes.data();
  for (size_t at = 0; at < result.bytes.size(); at += 4, rgb += colourStep, mask += alphaStep) {
    // Colours with fewer than three channels count as white, and only the mask gives the picture
    // its shape.
    for (int i = 0; i < 3; ++i) result.bytes[at + i] = colourStep >= 3 ? rgb[i] : 255;
    // A mask with four channels is either grey or transparent itself.
    result.bytes[at + 3] = alphaStep == 4 ? mask[0] * mask[3] / 255 : mask[0];
  }
  return result;
}

bool HasAlphaData(const ResourceLink& link) {
  // An empty second picture counts as none, and the first is then decoded alone.
  return link.alphaJpegData && !link.alphaJpegData->bytes->empty();
}

}  // namespace

std::unique_ptr<Texture> TextureUtils::CreateTexture2D(const ResourceLink& link, std::string name) {
  // Has to come first, since DecodingOf uses the colour data without a check.
  if (!link.HasJpegData()) return nullptr;
  if (name.empty()) {
    const std::string assetId = std::filesystem::path(link.Name()).filename();
    name = std::filesystem::path(ResourceLoader::TryGetResPath(assetId)).stem();
  }
  return TextureOf(link, TryDecode(DecodingOf(link)).value_or(Image(1, 1, PixelFormat::kRgb)),
                   std::move(name));
}

std::unique_ptr<Texture> TextureUtils::CombineTexture2D(const Texture& colour, const Texture& alpha,
                                                        float scale) {
  auto combined = std::make_unique<Texture>(Combined(colour.Pixels(), alpha.Pixels(), scale));
  combined->SetName(colour.Name());
  return combined;
}

float TextureUtils::GetJpgLodScale(const ResourceLink& link) {
  const VornDevice& device = Service<VornDevice>();
  if (!HasAlphaData(link) || !device.isLowMemory || !device.isLowPerformance) return 1;
  // A scale of zero would make Combined produce a picture without pixels, so anything not above
  // zero means full size.
  const float scale = Config::Globals().lodLowJpgScaling;
  return scale > 0 ? scale : 1;
}

std::function<Image()> TextureUtils::DecodingOf(const ResourceLink& link) {
  return [colour = link.jpegData->bytes,
          alpha = HasAlphaData(link) ? link.alphaJpegData->bytes : nullptr,
          scale = GetJpgLodScale(link)] {
    return alpha ? Combined(DecodeImage(*colour), DecodeImage(*alpha), scale)
                 : DecodeImage(*colour);
  };
}

std::optional<Image> TextureUtils::TryDecode(const std::function<Image()>& decode) {
  try {
    return decode();
  } catch (const std::exception& exception) {
    // Only a standard exception becomes an empty result; others pass through.
    Logger::LogCh(LogChannels::Asset, "Invalid JPEG data", exception);
    return std::nullopt;
  }
}

std::unique_ptr<Texture> TextureUtils::TextureOf(const ResourceLink& link, Image pixels,
                                                 std::string name) {
  auto texture = std::make_unique<Texture>(std::move(pixels));
  texture->SetName(std::move(name));
  // The wrap mode comes from the link, as the pixels don't carry it.
  texture->wrap = link.jpegWrapMode;
  return texture;
}

std::unique_ptr<Atlas> AtlasUtils::CreateAtlasForTexture(Texture& texture, std::string spriteName,
                                                         const Material* material) {
  auto atlas = std::make_unique<Atlas>(texture, spriteName);
  atlas->SetName("Atlas_" + spriteName);
  // A copy, so the atlas doesn't depend on the given material, which may go when the sprite's
  // former atlas does.
  if (material) atlas->SetOwnMaterial(material->Copy());
  return atlas;
}

}  // namespace vorn
