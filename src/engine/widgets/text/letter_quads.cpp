/*
 * Walks the letters of a line with a pen and adds a quad from the glyph sheet for each visible
 * one. ForEachLetter sets the pen on the baseline and ColorOf decides the colour; AddGlyph then
 * rounds the pen to the window's pixels. Outlines and faces are separate passes over the same
 * walk, so the caller chooses which lies on top.
 */
#include "engine/widgets/text/letter_quads.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/scene.h"

namespace vorn {

LetterQuads::LetterQuads(WidgetGeometry& geometry, const TextLayout& text, Color color,
                         std::span<const float> alphas)
    : geometry_(geometry),
      text_(text),
      color_(color),
      alphas_(alphas),
      glyphs_(Service<GlyphCache>()) {}

template <class Use>
void LetterQuads::ForEachLetter(size_t line, const Rect& rect, Use use) const {
  Vector2 pen{rect.x, rect.Max().y - text_.Baseline()};
  for (size_t i = text_.Lines()[line].begin; i < text_.Lines()[line].end; ++i) {
    if (text_.Letters()[i].glyph.face && ColorOf(i).a > 0) use(i, pen);
    pen.x += text_.Step(i);
  }
}

Color LetterQuads::ColorOf(size_t index) const {
  // A colour from the markup keeps its own alpha, times the label's: 0.5 in a label at 0.5 gives
  // 0.25.
  const auto& marked = text_.Text().StyleAt(index).color;
  Color color = marked ? *marked * Color{1, 1, 1, color_.a} : color_;
  if (index < alphas_.size()) color.a *= alphas_[index];
  return color;
}

void LetterQuads::AddOutlines(size_t line, const Rect& rect, Color color, float width) {
  ForEachLetter(line, rect, [&](size_t index, Vector2 pen) {
    AddGlyph(index, pen, color * Color{1, 1, 1, ColorOf(index).a}, width);
  });
}

void LetterQuads::AddFaces(size_t line, const Rect& rect) {
  ForEachLetter(line, rect, [&](size_t index, Vector2 pen) {
    AddGlyph(index, pen, ColorOf(index), 0);
    if (pen.x >= rect.Max().x) return;  // the blanks at the line's end
    const CharacterStyle& style = text_.Text().StyleAt(index);
    if (style.underlined) AddStroke(index, pen, -0.16f);
    if (style.struck) AddStroke(index, pen, 0.24f);
  });
}

void LetterQuads::AddGlyph(size_t index, Vector2 pen, Color color, float outline) {
  constexpr float kLargestGlyph = 256;  // [pixels]; a larger one is scaled up
  constexpr float kSlant = 0.2f;
  const CharacterStyle& style = text_.Text().StyleAt(index);
  const Font::Glyph& glyph = text_.Letters()[index].glyph;
  const float size = text_.FontSize() * (style.low || style.high ? TextLayout::kScriptScale : 1);
  pen.y += text_.FontSize() * (style.high ? 0.33f : style.low ? -0.15f : 0);

  // Size 200 at 2 pixels per unit would be 400 pixels. The scale becomes 1.28 instead, the glyph
  // is drawn at 256, and dividing by the scale below brings the quad back to full size.
  const float scale = std::min(geometry_.pixelsPerUnit, kLargestGlyph / size);
  // At scale 1 a pen at 10.4 gives 31 steps: pixel 10, step 1.
  const float steps = std::round(pen.x * scale * GlyphCache::kStepsPerPixel);
  const Vector2 pixel{std::floor(steps / GlyphCache::kStepsPerPixel), std::round(pen.y * scale)};
  const int step = static_cast<int>(steps - pixel.x * GlyphCache::kStepsPerPixel);
  const auto [fromPen, onSheet] =
      glyphs_.Get(*glyph.face, GlyphCache::StrikeFor(glyph.shape.index, size * scale, step,
                                                     std::min(outline, size) * scale, style.bold));
  if (fromPen.IsEmpty()) return;

  geometry_.AddQuad(Rect::Between((pixel + fromPen.Min()) / scale, (pixel + fromPen.Max()) / scale),
                    {onSheet.x, onSheet.Max().y, onSheet.width, -onSheet.height}, color,
                    Ink::kGlyph);
  if (!style.slanted) return;
  // These are the corners just added, so this has to follow AddQuad directly. They lean about the
  // baseline: a corner 10 units above it moves 2 to the right.
  for (WidgetVertex& vertex : std::span(geometry_.vertices).last(4)) {
    vertex.position.x += (vertex.position.y - pen.y) * kSlant;
  }
}

void LetterQuads::AddStroke(size_t index, Vector2 pen, float emsUp) {
  const float size = text_.FontSize();
  // Never thinner than one pixel of the window, or small text could lose its line.
  const float thickness = std::max(size / 14, 1 / geometry_.pixelsPerUnit);
  geometry_.AddPlain({pen.x, pen.y + emsUp * size, text_.Step(index), thickness}, ColorOf(index));
}

}  // namespace vorn
