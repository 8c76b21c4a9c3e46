// Pixels in memory, a byte for each channel, in rows from the bottom up.
#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "foundation/math/color.h"

namespace vorn {

// RGB reads as opaque, alpha as white.
enum class PixelFormat { kRgba, kRgb, kAlpha };

struct Image {
  static constexpr int kMaxSide = 8192;  // [pixels]

  Image() = default;
  // All bytes 0. Checks the size.
  Image(int columns, int rows, PixelFormat pixelFormat = PixelFormat::kRgba);

  // Throws for a side below 1 or above the maximum.
  static void CheckSize(int columns, int rows);

  int BytesPerPixel() const;
  uint8_t* PixelBytes(int x, int y) { return &bytes[OffsetOf(x, y)]; }
  const uint8_t* PixelBytes(int x, int y) const { return &bytes[OffsetOf(x, y)]; }

  // Both throw outside the image.
  Color At(int x, int y) const;
  void Set(int x, int y, Color color);

  // The alpha of an RGB image is its red: that is how a grey picture serves as a mask.
  Image As(PixelFormat other) const;

  // In which each pixel is the mean of four. A side of one pixel stays.
  Image Halved() const;

  bool operator==(const Image&) const = default;

  int width = 0;
  int height = 0;
  PixelFormat format = PixelFormat::kRgba;
  std::vector<uint8_t> bytes;

 private:
  size_t OffsetOf(int x, int y) const;
};

}  // namespace vorn
