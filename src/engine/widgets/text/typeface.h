// One font file: the shapes and the measures of its glyphs. Measures are in ems, and so the same
// for every size and every window.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

namespace vorn {

struct GlyphShape {
  uint32_t index = 0;  // 0 is the box that stands for what the file lacks
  float advance = 0;
};

// How a glyph is to be turned into pixels, in 64ths of one.
struct GlyphStrike {
  bool operator==(const GlyphStrike&) const = default;

  uint32_t index = 0;
  int32_t size = 0;
  int32_t shift = 0;    // to the right, of less than a pixel
  int32_t outline = 0;  // how much it swells on every side
  bool bold = false;
};

struct GlyphPixels {
  int left = 0, top = 0;  // from the pen, with y up
  int width = 0, height = 0;
  std::vector<uint8_t> coverage;  // from the top row down
};

class Typeface {
 public:
  explicit Typeface(std::string bytes);  // throws Mistake
  ~Typeface();

  uint32_t Serial() const { return serial_; }  // no other has had it
  static uint32_t CountGone();                 // when it moves on, a kept pointer may dangle
  float CapitalHeight() const { return capitalHeight_; }
  GlyphShape ShapeOf(char32_t code);
  float Kerning(char32_t left, char32_t right);  // to add to the left one's advance
  GlyphPixels Render(const GlyphStrike& strike);

 private:
  struct Libraries;

  std::string bytes_;
  std::unique_ptr<Libraries> libraries_;
  uint32_t serial_;
  float capitalHeight_ = 0.7f;
  std::unordered_map<char32_t, GlyphShape> shapes_;
  std::unordered_map<uint64_t, float> kernings_;
};

}  // namespace vorn
