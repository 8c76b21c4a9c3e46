/*
 * Reads, writes, converts and halves pixels of one, three or four bytes. At() and Set() translate
 * between bytes and colours and find their place through OffsetOf(), which checks the bounds. As()
 * goes through them for each pixel, while Halved() works on the bytes themselves.
 */
#include "engine/drawing/textures/image.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

namespace vorn {

Image::Image(int columns, int rows, PixelFormat pixelFormat)
    : width(columns), height(rows), format(pixelFormat) {
  // Comes before the bytes are counted, as a negative side would become a huge size_t.
  CheckSize(width, height);
  bytes.resize(static_cast<size_t>(width) * height * BytesPerPixel());
}

void Image::CheckSize(int columns, int rows) {
  if (std::min(columns, rows) < 1 || std::max(columns, rows) > kMaxSide) {
    throw std::runtime_error(fmt::format("no image can have {} x {} pixels", columns, rows));
  }
}

int Image::BytesPerPixel() const {
  return format == PixelFormat::kRgba ? 4 : format == PixelFormat::kRgb ? 3 : 1;
}

size_t Image::OffsetOf(int x, int y) const {
  if (x < 0 || y < 0 || x >= width || y >= height) throw std::out_of_range("No such pixel.");
  // In an RGB image 4 wide, pixel (1, 2) starts at (2 * 4 + 1) * 3 = 27.
  return (static_cast<size_t>(y) * width + x) * BytesPerPixel();
}

Color Image::At(int x, int y) const {
  const uint8_t* pixel = PixelBytes(x, y);
  const auto channel = [&](int i) { return pixel[i] / 255.0f; };
  if (format == PixelFormat::kAlpha) return {1, 1, 1, channel(0)};
  return {channel(0), channel(1), channel(2), format == PixelFormat::kRgba ? channel(3) : 1};
}

void Image::Set(int x, int y, Color color) {
  // An alpha image takes only the first entry, so that has to be its alpha.
  const float channels[] = {format == PixelFormat::kAlpha ? color.a : color.r, color.g, color.b,
                            color.a};
  std::transform(channels, channels + BytesPerPixel(), PixelBytes(x, y), [](float channel) {
    return static_cast<uint8_t>(std::clamp(channel, 0.0f, 1.0f) * 255 + 0.5f);
  });
}

Image Image::Halved() const {
  Image half(std::max(width / 2, 1), std::max(height / 2, 1), format);
  const int channels = BytesPerPixel();
  // For a side of one pixel, a step of 0 counts that pixel twice instead of reading past the end.
  const int right = width > 1 ? channels : 0, up = height > 1 ? width * channels : 0;
  uint8_t* to = half.bytes.data();
  for (int y = 0; y < half.height; ++y) {
    const uint8_t* from = PixelBytes(0, 2 * y);
    for (int x = 0; x < half.width; ++x, from += 2 * channels) {
      // The 2 rounds to the nearest: 0, 0, 1 and 1 give 1, not 0.
      for (int i = 0; i < channels; ++i) {
        *to++ = (from[i] + from[i + right] + from[i + up] + from[i + up + right] + 2) / 4;
      }
    }
  }
  return half;
}

Image Image::As(PixelFormat other) const {
  if (other == format) return *this;
  const bool redIsAlpha = format == PixelFormat::kRgb && other == PixelFormat::kAlpha;
  Image converted(width, height, other);
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      Color color = At(x, y);
      if (redIsAlpha) color.a = color.r;
      converted.Set(x, y, color);
    }
  }
  return converted;
}

}  // namespace vorn
