// The scene's service that keeps the glyphs of all fonts and sizes on one sheet, so that any texts
// can be drawn in one call. The sheet grows; when it can't any more, it is begun anew.
#pragma once

#include <cstdint>
#include <unordered_map>
#include <vector>

#include "engine/drawing/textures/texture.h"
#include "engine/widgets/text/typeface.h"
#include "foundation/math/rect.h"

namespace vorn {

class GlyphCache {
 public:
  // A glyph is drawn for so many positions between two pixels, which keeps small text even.
  static constexpr int kStepsPerPixel = 3;
  static GlyphStrike StrikeFor(uint32_t index, float pixels, int step, float outlinePixels,
                               bool bold);

  struct Entry {
    Rect fromPen;  // [pixels], y up; empty for a blank
    Rect onSheet;  // [texels], with the glyph's top row first
  };
  Entry Get(Typeface& face, const GlyphStrike& strike);

  uint32_t Generation() const { return generation_; }  // entries of an earlier one are void
  size_t Count() const { return entries_.size(); }

  const Texture& Sheet() const { return sheet_; }

 private:
  struct Key {
    bool operator==(const Key&) const = default;
    uint32_t face;
    GlyphStrike strike;
  };
  struct KeyHash {
    size_t operator()(const Key& key) const;
  };
  struct Shelf {
    int top, height, used;
  };

  Rect Claim(int width, int height);
  void MakeRoom();

  Texture sheet_{Image(512, 512, PixelFormat::kAlpha)};
  std::vector<Shelf> shelves_;
  std::unordered_map<Key, Entry, KeyHash> entries_;
  uint32_t generation_ = 0;
};

}  // namespace vorn
