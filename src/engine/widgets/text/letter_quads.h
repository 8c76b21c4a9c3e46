// Turns the lines of a fitted text into quads that lie on the window's pixels.
#pragma once

#include <span>

#include "engine/widgets/panels/widget_geometry.h"
#include "engine/widgets/text/glyph_cache.h"
#include "engine/widgets/text/text_layout.h"

namespace vorn {

class LetterQuads {
 public:
  LetterQuads(WidgetGeometry& geometry, const TextLayout& text, Color color,
              std::span<const float> alphas);

  void AddOutlines(size_t line, const Rect& rect, Color color, float width);
  void AddFaces(size_t line, const Rect& rect);

 private:
  // Calls `use(index, pen)` for each character that shows.
  template <class Use>
  void ForEachLetter(size_t line, const Rect& rect, Use use) const;
  Color ColorOf(size_t index) const;
  void AddGlyph(size_t index, Vector2 pen, Color color, float outline);
  void AddStroke(size_t index, Vector2 pen, float emsUp);

  WidgetGeometry& geometry_;
  const TextLayout& text_;
  Color color_;
  std::span<const float> alphas_;
  GlyphCache& glyphs_;
};

}  // namespace vorn
