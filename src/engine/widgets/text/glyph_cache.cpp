/*
 * Renders each glyph once and packs it into one shared sheet, from which later requests are
 * served. Get looks the strike up, and on a miss renders it, has Claim find a place and copies the
 * pixels there. Claim fills shelves from left to right, and MakeRoom enlarges the sheet or, at its
 * greatest size, empties it and raises the generation, after which rectangles handed out earlier
 * no longer hold.
 */
#include "engine/widgets/text/glyph_cache.h"

#include <algorithm>

#include "engine/drawing/drawing.h"
#include "engine/drawing/gpu/gpu.h"
#include "engine/scene/scene.h"
#include "foundation/math/rounding.h"

namespace vorn {
namespace {

constexpr int kUsualSheet = 2048;  // [texels] every device can have one
constexpr int kGlyphMargin = 1;    // keeps the neighbours out of a scaled glyph

// A window of 6000 pixels has five lines of many letters that don't fit on a smaller one.
int LargestSheet() {
  constexpr int kLarge = 2 * kUsualSheet;
  const Gpu* device = Service<Drawing>().Device();
  return device && device->Describe().maxTextureSize < kLarge ? kUsualSheet : kLarge;
}

}  // namespace

// Sizes become whole 64ths of a pixel, 12.5 giving 800, so that nearly equal floats meet in one
// key.
GlyphStrike GlyphCache::StrikeFor(uint32_t index, float pixels, int step, float outlinePixels,
                                  bool bold) {
  return {index, RoundToInt(pixels * 64), step * 64 / kStepsPerPixel,
          RoundToInt(outlinePixels * 64), bold};
}

size_t GlyphCache::KeyHash::operator()(const Key& key) const {
  const auto& [index, size, shift, outline, bold] = key.strike;
  size_t hash = key.face;
  for (const size_t part : std::initializer_list<int64_t>{index, size, shift, outline, bold}) {
    hash = hash * 1000003 + part;
  }
  return hash;
}

GlyphCache::Entry GlyphCache::Get(Typeface& face, const GlyphStrike& strike) {
  const Key key{face.Serial(), strike};
  if (const auto found = entries_.find(key); found != entries_.end()) return found->second;

  const GlyphPixels pixels = face.Render(strike);
  const int width = pixels.width + 2 * kGlyphMargin, height = pixels.height + 2 * kGlyphMargin;
  Entry entry;
  // The limit is the usual sheet, not the largest, so that Claim's loop ends on every device. A
  // glyph without pixels, such as a space, or one too large keeps an empty entry, which is stored
  // too and spares rendering it again.
  if (!pixels.coverage.empty() && std::max(width, height) <= kUsualSheet) {
    entry.onSheet = Claim(width, height);
    entry.fromPen = entry.onSheet;
    entry.fromPen.x = pixels.left - kGlyphMargin;
    // Heights count upwards from the pen: a top of 10 and a height of 12 put the lower edge at -2,
    // or -3 with the margin.
    entry.fromPen.y = pixels.top - pixels.height - kGlyphMargin;
    const int left = entry.onSheet.x + kGlyphMargin, top = entry.onSheet.y + kGlyphMargin;
    for (int row = 0; row < pixels.height; ++row) {
      std::copy_n(&pixels.coverage[row * pixels.width], pixels.width,
                  sheet_.EditPixels().PixelBytes(left, top + row));
    }
  }
  // Stored last, because Claim may have emptied the entries to make room.
  return entries_[key] = entry;
}

Rect GlyphCache::Claim(int width, int height) {
  // Rounding up to a multiple of 4 lets similar heights share a shelf: 13 to 16 all go on one of
  // 16.
  const int shelfHeight = (height + 3) / 4 * 4;
  for (;; MakeRoom()) {
    auto shelf = std::ranges::find_if(shelves_, [&](const Shelf& other) {
      return other.height == shelfHeight && other.used + width <= sheet_.Width();
    });
    if (shelf == shelves_.end()) {
      const int top = shelves_.empty() ? 0 : shelves_.back().top + shelves_.back().height;
      // `continue` runs MakeRoom() and tries again. The width is the limit downwards too, which
      // counts on a square sheet.
      if (top + shelfHeight > sheet_.Width() || width > sheet_.Width()) continue;
      // `shelf` is the end here, so the newest shelf stays last, and the next top is worked out
      // from it.
      shelf = shelves_.insert(shelf, {top, shelfHeight, 0});
    }
    shelf->used += width;
    const auto real = [](int whole) { return static_cast<float>(whole); };
    return {real(shelf->used - width), real(shelf->top), real(width), real(height)};
  }
}

void GlyphCache::MakeRoom() {
  Image& pixels = sheet_.EditPixels();
  if (pixels.width >= LargestSheet()) {
    std::ranges::fill(pixels.bytes, 0);
    shelves_.clear();
    entries_.clear();
    ++generation_;
    return;
  }
  // Rows keep their places in the larger image, so the entries, which are in texels, stay valid
  // and the generation doesn't change.
  Image larger(pixels.width * 2, pixels.height * 2, pixels.format);
  for (int row = 0; row < pixels.height; ++row) {
    std::copy_n(pixels.PixelBytes(0, row), pixels.width, larger.PixelBytes(0, row));
  }
  pixels = std::move(larger);
}

}  // namespace vorn
