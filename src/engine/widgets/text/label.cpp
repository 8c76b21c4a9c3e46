/*
 * Turns a key or a literal text into a fitted layout and then into quads. Changes to the words,
 * the markup or the font only mark the layout as unprepared; Prepare translates and parses again
 * when something next asks for it. Each question of size goes through FittedTo, which refits the
 * one shared layout_, so the private line helpers read whatever frame came last. The public
 * position methods therefore call Fitted first, and Fill fits to its own rectangle before it
 * draws.
 */
#include "engine/widgets/text/label.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/templates/settings.h"
#include "engine/widgets/text/glyph_cache.h"
#include "engine/widgets/text/letter_quads.h"
#include "foundation/text/letter_case.h"

namespace vorn {
namespace {

struct LabelTranslation {
  Label::Translator translate;
};

}  // namespace

// ---- Its text ----

void Label::SetTranslator(Translator translator) {
  Service<LabelTranslation>().translate = std::move(translator);
  RefreshAll();
}

// Prepare can't notice that the translator now gives other words, so prepared_ has to be cleared
// in each label. Inactive ones are included, or they would show the old language once they appear.
void Label::RefreshAll() {
  for (Label* label : Scene::Current().FindAll<Label>(Inactive::kInclude)) label->Refresh();
}

void Label::Refresh() {
  prepared_ = false;
  Resize();
}

// The letters in layout_ point at typefaces. When the count of gone ones has changed, those
// pointers may dangle, so the text is set again even though its words are the same.
void Label::Prepare() const {
  if (prepared_ && facesGone_ == Typeface::CountGone()) return;
  prepared_ = true;
  facesGone_ = Typeface::CountGone();
  const Translator& translate = Service<LabelTranslation>().translate;
  translated_ = !Key().empty() && translate ? translate(text_) : std::nullopt;
  if (translated_ && upperCase_) translated_ = ToUpper(*translated_);
  layout_.SetText(ParseMarkup(translated_ ? *translated_ : text_, markup_), font_);
}

const std::string& Label::Text() const {
  if (literal_) return text_;
  Prepare();
  return translated_ ? *translated_ : text_;
}

bool Label::LacksTranslation() const {
  Prepare();
  return !Key().empty() && !translated_;
}

void Label::SetText(std::string text) {
  // The exchange comes first, so that literal_ is set even on the early return. The same string
  // still refreshes when it turns from a key into a literal: a key "play" shown as "Start" must
  // now read "play".
  if (std::exchange(literal_, true) && text == text_) return;
  text_ = std::move(text);
  Refresh();
}

void Label::SetKey(std::string key) {
  if (!std::exchange(literal_, false) && key == text_) return;
  text_ = std::move(key);
  Refresh();
}

void Label::SetMarkup(bool obeyTags) {
  markup_ = obeyTags;
  Refresh();
}

// ---- Its look ----

void Label::SetFont(Font* font) {
  font_ = font;
  Refresh();
}

void Label::SetFontSize(int32_t size) {
  size_ = size;
  Resize();
}

void Label::SetOverflow(Overflow overflow) {
  overflow_ = overflow;
  Resize();
}

void Label::SetMaxLines(int32_t lines) {
  lines_ = lines;
  Resize();
}

void Label::SetAlign(Pivot align) {
  align_ = align;
  Redraw();
}

void Label::SetOutline(Color color, float width) {
  outline_ = color;
  outlineWidth_ = width;
  Redraw();
}

void Label::SetCharacterAlphas(const std::vector<float>& alphas) {
  if (alphas == alphas_) return;
  alphas_ = alphas;
  Redraw();
}

// ---- Its size ----

const TextLayout& Label::FittedTo(float width, float height) const {
  Prepare();
  const bool growsDown = overflow_ == Overflow::kGrow || overflow_ == Overflow::kGrowHeight;
  layout_.Fit({.fontSize = size_,
               .width = overflow_ == Overflow::kGrow ? TextFrame::kUnbounded : width,
               .height = growsDown ? TextFrame::kUnbounded : height,
               .maxLines = lines_,
               .lineSpacing = lineSpacing_,
               .shrinks = overflow_ == Overflow::kShrink && markup_});
  return layout_;
}

const TextLayout& Label::Fitted() const {
  const Vector2 size = Size();
  return FittedTo(size.x, size.y);
}

float Label::NaturalWidth() const {
  return FittedTo(TextFrame::kUnbounded, TextFrame::kUnbounded).Size().x;
}

// By the font's full size, so that a shrunk label stays in line with its neighbours.
float Label::NaturalHeight(float width) const {
  // At size 20 and spacing 1.2, a text shrunk to 16 has lines of 19 units, yet 24 are counted for
  // each.
  const TextLayout& fitted = FittedTo(width, TextFrame::kUnbounded);
  return fitted.Lines().size() * std::max(fitted.LineHeight(), std::round(size_ * lineSpacing_));
}

int32_t Label::FixedWidth() const {
  return overflow_ == Overflow::kGrow ? kAuto : Widget::FixedWidth();
}

int32_t Label::FixedHeight() const {
  const bool grows = overflow_ == Overflow::kGrow || overflow_ == Overflow::kGrowHeight;
  return grows ? kAuto : Widget::FixedHeight();
}

// ---- Where its text is ----

Rect Label::TextRect() const {
  const Vector2 size = Fitted().Size(), where = FractionOf(align_);
  const Vector2 corner = PointOf(RectAsLaidOut(), where) - PointOf({0, 0, size.x, size.y}, where);
  return {corner.x, corner.y, size.x, size.y};
}

Rect Label::LineRect(size_t line) const {
  const Rect rect = RectAsLaidOut();
  const Vector2 where = FractionOf(align_);
  const float width = layout_.Lines()[line].width, height = layout_.LineHeight();
  const float bottom = rect.y + (rect.height - layout_.Lines().size() * height) * where.y;
  return {rect.x + (rect.width - width) * where.x,
          bottom + (layout_.Lines().size() - line - 1) * height, width, height};
}

float Label::PenAt(size_t line, size_t character) const {
  float pen = LineRect(line).x;
  for (size_t i = layout_.Lines()[line].begin; i < character; ++i) pen += layout_.Step(i);
  return pen;
}

size_t Label::LineAt(float y) const {
  size_t line = 0;
  while (line + 1 < layout_.Lines().size() && y < LineRect(line).y) ++line;
  return line;
}

// Needs offsets in rising order. One within a tag or a character of several bytes goes on to the
// next character, and one behind a cut goes to the end of the last line.
size_t Label::CharacterFrom(size_t offset) const {
  const auto& characters = layout_.Text().characters;
  const size_t index =
      std::ranges::lower_bound(characters, offset, {}, &StyledText::Character::offset) -
      characters.begin();
  return std::min(index, layout_.Lines().back().end);
}

size_t Label::OffsetAt(Vector2 point) const {
  const StyledText& text = Fitted().Text();
  const size_t line = LineAt(point.y);
  auto [index, end, width] = layout_.Lines()[line];
  if (line + 1 < layout_.Lines().size()) --end;  // behind that, the caret is on the next line
  // A character is passed once the point is beyond its middle: with a step of 10 from pen 0, 4
  // stays before it and 6 goes behind it.
  for (float pen = LineRect(line).x; index < end && point.x > pen + layout_.Step(index) / 2;) {
    pen += layout_.Step(index++);
  }
  return index < text.characters.size() ? text.characters[index].offset : text.writtenSize;
}

Rect Label::CaretAt(size_t offset) const {
  const auto& lines = Fitted().Lines();
  const size_t character = CharacterFrom(offset);
  // A character index that equals a line's end belongs to the next line, so the caret behind a
  // line feed stands at the start of the new line.
  size_t line = 0;
  while (line + 1 < lines.size() && character >= lines[line].end) ++line;
  return {PenAt(line, character), LineRect(line).y, 0, layout_.LineHeight()};
}

std::optional<std::string> Label::LinkAt(Vector2 point) const {
  const StyledText& text = Fitted().Text();
  const size_t line = LineAt(point.y);
  const Rect rect = LineRect(line);
  if (!rect.Contains(point)) return std::nullopt;
  auto [index, end, width] = layout_.Lines()[line];
  for (float pen = rect.x; index + 1 < end && (pen += layout_.Step(index)) <= point.x;) ++index;
  const int32_t link = text.StyleAt(index).link;
  return link == CharacterStyle::kNoLink ? std::nullopt : std::optional(text.links[link]);
}

// ---- Drawing ----

bool Label::IsStale() const {
  return glyphGeneration_ != Service<GlyphCache>().Generation();
}

// All outlines first, so that none covers its neighbour's face.
void Label::Fill(WidgetGeometry& geometry, const Rect& rect) {
  FittedTo(rect.width, rect.height);
  // Noted before any glyph is fetched. Should the sheet be begun anew while the quads are added,
  // the numbers differ and IsStale reports that the earlier quads point at void texels.
  glyphGeneration_ = Service<GlyphCache>().Generation();
  LetterQuads quads(geometry, layout_, GetColor(), alphas_);
  const size_t lines = layout_.Lines().size();
  if (outline_.a > 0 && outlineWidth_ > 0) {
    for (size_t i = 0; i < lines; ++i) quads.AddOutlines(i, LineRect(i), outline_, outlineWidth_);
  }
  for (size_t i = 0; i < lines; ++i) quads.AddFaces(i, LineRect(i));
}

void Label::Declare(Settings& settings) {
  Widget::Declare(settings);
  settings.Add("text", text_);
  settings.Add("literal", literal_);
  settings.Add("upperCase", upperCase_);
  settings.Add("markup", markup_);
  settings.Require("font", font_);
  settings.Add("size", size_);
  settings.Add("overflow", overflow_);
  settings.Add("lines", lines_);
  settings.Add("lineSpacing", lineSpacing_);
  settings.Add("align", align_);
  settings.Add("outline", outline_);
  settings.Add("outlineWidth", outlineWidth_);
}

REGISTER_ELEMENT(Label, "label");

}  // namespace vorn
