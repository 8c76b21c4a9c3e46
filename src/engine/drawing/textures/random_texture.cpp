#include "engine/drawing/textures/random_texture.h"

#include <algorithm>
#include <array>

#include "system/random/global_random.h"

namespace vorn {

// Only a small palette is drawn by chance; each pixel is the sum of two of its colours, and takes
// the place of one.
Image GenerateRandomTexture() {
  constexpr int kSide = 128;
  std::array<std::array<uint8_t, 4>, 7> palette;
  for (auto& color : palette) {
    for (uint8_t& channel : color) channel = static_cast<uint8_t>(GlobalRandomInteger(0, 256));
  }

  // Pixels that follow each other go to different halves.
  const auto spread = [](int place) { return kSide / 2 * (place % 2) + place / 2; };
  Image image(kSide, kSide);
  size_t index = 0;
  for (int row = 0; row < kSide; ++row) {
    for (int column = 0; column < kSide; ++column) {
      const auto& previous = palette[index];
      index = (index + 1) % palette.size();
      auto& color = palette[index];
      for (size_t channel = 0; channel < color.size(); ++channel)
        color[channel] += previous[channel];
      std::ranges::copy(color, image.PixelBytes(spread(column), spread(row)));
    }
  }
  return image;
}

}  // namespace vorn
