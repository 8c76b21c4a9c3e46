// Breaks a text into lines and tells where each character goes. It needs no label and no window:
// MeasureText gives the size of a text without drawing it.
#pragma once

#include <cstdint>
#include <limits>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "engine/widgets/text/font.h"
#include "foundation/math/vector2.h"
#include "foundation/text/markup.h"

namespace vorn {

// What a text is to fit into. Lengths are in units.
struct TextFrame {
  static constexpr float kUnbounded = std::numeric_limits<float>::max();
  bool operator==(const TextFrame&) const = default;

  int32_t fontSize = 18;
  float width = kUnbounded, height = kUnbounded;
  int32_t maxLines = 0;      // 0 for any number
  float lineSpacing = 1.2f;  // [ems]
  bool shrinks = false;      // takes a smaller font before anything is cut off, if still readable
};

class TextLayout {
 public:
  static constexpr int32_t kSmallestReadable = 16, kLargestFont = 400;
  static constexpr float kScriptScale = 0.7f;  // of low and high characters

  struct Letter {
    Font::Glyph glyph;  // without a face for a control character
    float advance;      // [ems]
    float kerning;      // [ems] to the next one
  };
  struct Line {
    size_t begin, end;  // of characters; with the blanks and the line feed at its end
    float width;        // without those
  };

  // Whoever keeps the layout sets the text again when a font goes or changes.
  void SetText(StyledText text, const Font* font);
  void Fit(const TextFrame& frame);

  const StyledText& Text() const { return text_; }
  const std::vector<Letter>& Letters() const { return letters_; }  // one for each character

  // ---- As it was last fitted ----
  const std::vector<Line>& Lines() const { return lines_; }  // at least one, maybe an empty one
  int32_t FontSize() const { return fontSize_; }
  float LineHeight() const { return lineHeight_; }
  // Below the top of a line. Capitals stand in the line's middle, whatever the font.
  float Baseline() const { return (lineHeight_ + capitalHeight_ * fontSize_) / 2; }
  float Step(size_t index) const;  // of the pen, over that character
  Vector2 Size() const;
  bool IsCut() const { return ellipsis_.has_value(); }  // and ends with "…"

 private:
  struct Ellipsis {
    size_t index;
    Letter replaced;
  };

  bool Break(const TextFrame& frame, int32_t fontSize);
  void Balance();  // the lines of a short paragraph are about as long as each other then
  void BalanceParagraph(std::span<Line> lines);
  void TrailOff(float width);
  size_t EndOfLine(size_t begin, float width, bool atWords);
  bool HasInk(size_t index) const;
  float InkedWidth(size_t begin, size_t end) const;
  bool MayBreakBefore(size_t index);

  StyledText text_;
  std::vector<Letter> letters_;
  std::vector<bool> breaks_;  // found when a line first runs over
  float capitalHeight_ = 0;
  Letter dots_{};

  std::optional<TextFrame> fitted_;
  std::vector<Line> lines_{1};
  int32_t fontSize_ = 0;
  float lineHeight_ = 0;
  bool brokeWord_ = false;
  std::optional<Ellipsis> ellipsis_;
};

Vector2 MeasureText(std::string_view text, const Font& font, const TextFrame& frame);

}  // namespace vorn
