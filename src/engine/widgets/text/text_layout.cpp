/*
 * Measures a text once in ems, then breaks it into lines for any frame and font size. SetText
 * fills letters_ and voids what was derived from the old text. Fit tries sizes with Break, then
 * balances the lines if no word had to be broken, or trails off if some text is left over.
 * EndOfLine decides where a line stops, with widths taken at the current fontSize_. TrailOff
 * overwrites a letter in letters_, which the next different Fit puts back.
 */
#include "engine/widgets/text/text_layout.h"

#include <unicode/brkiter.h>
#include <unicode/uchar.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <stdexcept>
#include <utility>

namespace vorn {
namespace {

bool IsBlank(char32_t code) {
  return code == ' ' || code == '\t' || code == 0x3000;
}

bool IsUnprinted(char32_t code) {
  return code < 0x80
             ? code < ' ' || code == 0x7f
             : u_iscntrl(code) || u_hasBinaryProperty(code, UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
}

// For each character, whether a line may begin with it.
std::vector<bool> FindLineBreaks(const StyledText& text) {
  static const std::unique_ptr<icu::BreakIterator> finder = [] {
    UErrorCode error = U_ZERO_ERROR;
    std::unique_ptr<icu::BreakIterator> made(
        icu::BreakIterator::createLineInstance(icu::Locale::getRoot(), error));
    if (U_FAILURE(error)) throw std::runtime_error("The rules for line breaks are missing.");
    return made;
  }();
  icu::UnicodeString units;
  for (const auto& character : text.characters) units.append(static_cast<UChar32>(character.code));
  finder->setText(units);
  std::vector<bool> breaks;
  // ICU counts in UTF-16 units, of which a character beyond U+FFFF takes two. Behind an emoji at
  // the start, the next character is at unit 2, not 1.
  int32_t unit = 0, next = finder->next();
  for (const auto& character : text.characters) {
    breaks.push_back(unit == next);
    if (unit == next) next = finder->next();
    unit += U16_LENGTH(character.code);
  }
  return breaks;
}

}  // namespace

void TextLayout::SetText(StyledText text, const Font* font) {
  text_ = std::move(text);
  letters_.assign(text_.characters.size(), {});
  breaks_.clear();
  fitted_.reset();
  ellipsis_.reset();
  const Font::Glyph dots = font ? font->GlyphFor(U'…') : Font::Glyph();
  dots_ = {dots, dots.shape.advance, 0};
  const Typeface* main = font ? font->GlyphFor('H').face : nullptr;
  capitalHeight_ = main ? main->CapitalHeight() : 0;
  for (size_t i = 0; font && i < letters_.size(); ++i) {
    const char32_t code = text_.characters[i].code == '\t' ? ' ' : text_.characters[i].code;
    // Line feeds and the like keep the empty letter: no face, no width.
    if (IsUnprinted(code)) continue;
    const CharacterStyle& style = text_.StyleAt(i);
    const float scale = style.low || style.high ? kScriptScale : 1;
    const Font::Glyph glyph = font->GlyphFor(code);
    // Has to match the widening in Typeface::Render, a 24th of the size, or bold letters would be
    // spaced wrongly.
    constexpr float kBoldWidening = 1 / 24.0f;
    letters_[i] = {glyph, (glyph.shape.advance + (style.bold ? kBoldWidening : 0)) * scale, 0};
    if (i > 0 && glyph.face && letters_[i - 1].glyph.face == glyph.face) {
      const char32_t before = text_.characters[i - 1].code;
      if (before != '\t') letters_[i - 1].kerning = glyph.face->Kerning(before, code) * scale;
    }
  }
}

float TextLayout::Step(size_t index) const {
  return (letters_[index].advance + letters_[index].kerning) * fontSize_;
}

Vector2 TextLayout::Size() const {
  return {std::ranges::max(lines_, {}, &Line::width).width, lines_.size() * lineHeight_};
}

void TextLayout::Fit(const TextFrame& frame) {
  if (fitted_ == frame) return;
  fitted_ = frame;
  // The letter under the "…" has to return before anything is measured, or it would count with the
  // width of the dots.
  if (ellipsis_) letters_[ellipsis_->index] = ellipsis_->replaced;
  ellipsis_.reset();
  const int32_t wanted = std::clamp(frame.fontSize, 1, kLargestFont);
  const int32_t smallest = frame.shrinks ? std::min(wanted, kSmallestReadable) : wanted;

  // A little smaller reads better than a broken word; a lot smaller doesn't.
  for (int32_t size = wanted; size >= smallest && size * 5 >= wanted * 4; --size) {
    if (!Break(frame, size) || brokeWord_) continue;
    return Balance();
  }
  // Now broken words are accepted, from the full size again. A wanted 30 that shrinks has tried 30
  // down to 24 above and may go from 30 down to 16 here; without shrinking, each loop has one
  // size.
  int32_t size = wanted;
  while (!Break(frame, size) && size > smallest) --size;
  if (lines_.back().end < letters_.size()) TrailOff(frame.width);
}

// True if all of it fits. The first line is kept however low the frame is.
bool TextLayout::Break(const TextFrame& frame, int32_t fontSize) {
  fontSize_ = fontSize;
  lineHeight_ = std::max(std::round(fontSize * frame.lineSpacing), 1.0f);
  brokeWord_ = false;
  lines_.clear();
  // The lowest line needs only the font's size, not its full spacing: two lines of size 20 at 1.2
  // take 24 + 20 = 44 units.
  const auto holds = [&](size_t count) {
    return (frame.maxLines <= 0 || count <= static_cast<size_t>(frame.maxLines)) &&
           (count - 1) * lineHeight_ + std::min<float>(fontSize, lineHeight_) <= frame.height;
  };
  for (size_t begin = 0;;) {
    // If no further line has room, this one is filled up to the last character that fits, even
    // within a word; TrailOff then makes place for the dots.
    const bool isLast = !holds(lines_.size() + 2);
    const size_t end = EndOfLine(begin, frame.width, !isLast);
    lines_.push_back({begin, end, InkedWidth(begin, end)});
    const bool fed = end > begin && text_.characters[end - 1].code == '\n';
    if (isLast || (end == letters_.size() && !fed)) break;
    begin = end;
  }
  return lines_.back().end == letters_.size() && holds(1);
}

// Each paragraph by itself.
void TextLayout::Balance() {
  constexpr size_t kMostLines = 4;
  const auto isLast = [this](const Line& line) {
    return line.end == letters_.size() || text_.characters[line.end - 1].code == '\n';
  };
  for (auto rest = std::span(lines_); !rest.empty();) {
    const size_t count = std::ranges::find_if(rest, isLast) - rest.begin() + 1;
    if (count > 1 && count <= kMostLines) BalanceParagraph(rest.first(count));
    rest = rest.subspan(count);
  }
}

// Takes the narrowest width that needs no further line, so that no word is left alone on the last.
void TextLayout::BalanceParagraph(std::span<Line> lines) {
  constexpr float kNearEnough = 1;  // [units]
  const size_t begin = lines.front().begin, end = lines.back().end;
  const auto fits = [&](float width) {
    brokeWord_ = false;
    size_t next = begin;
    for (Line& line : lines) {
      const size_t lineEnd = EndOfLine(next, width, /*atWords=*/true);
      line = {next, lineEnd, InkedWidth(next, lineEnd)};
      next = lineEnd;
    }
    return next == end && !brokeWord_;
  };
  // The range between them is halved each time: for lines of 200 and 40 the search starts between
  // 100 and 200 and stops when the two are within 1.
  float enough = std::ranges::max(lines, {}, &Line::width).width, tooNarrow = enough / lines.size();
  while (enough - tooNarrow > kNearEnough) {
    const float width = (enough + tooNarrow) / 2;
    (fits(width) ? enough : tooNarrow) = width;
  }
  // The last width tried may have been too narrow, and fits writes into lines_ as it tries, so the
  // good width is laid out once more.
  fits(enough);
}

// Puts "…" at the end of the last line, in the place of the first character that is left out.
void TextLayout::TrailOff(float width) {
  Line& line = lines_.back();
  const float dots = dots_.advance * fontSize_;
  const auto fits = [&] { return InkedWidth(line.begin, line.end) + dots <= width; };
  while (line.end > line.begin && (!HasInk(line.end - 1) || !fits())) --line.end;
  line.width = InkedWidth(line.begin, line.end) + dots;
  // Needs a character behind the line, which Fit has checked. The dots may stand alone, even in a
  // frame that is narrower than they are.
  ellipsis_ = {line.end, std::exchange(letters_[line.end], dots_)};
  ++line.end;
}

// It takes at least one character, if there is one.
size_t TextLayout::EndOfLine(size_t begin, float width, bool atWords) {
  constexpr float kTolerance = 0.01f;
  float pen = 0;
  for (size_t i = begin; i < letters_.size(); pen += Step(i++)) {
    if (text_.characters[i].code == '\n') return i + 1;
    // Blanks and the line's first character never run over, so each line gets on. The tolerance
    // lets a width that InkedWidth gave serve as the limit again in spite of rounding.
    if (i == begin || !HasInk(i) || pen + letters_[i].advance * fontSize_ <= width + kTolerance) {
      continue;
    }
    if (!atWords) return i;
    for (size_t end = i; end > begin; --end) {
      if (MayBreakBefore(end)) return end;
    }
    brokeWord_ = true;
    return i;
  }
  return letters_.size();
}

bool TextLayout::HasInk(size_t index) const {
  return letters_[index].advance > 0 && !IsBlank(text_.characters[index].code);
}

// The last inked letter counts without its kerning, as nothing visible follows it on the line.
float TextLayout::InkedWidth(size_t begin, size_t end) const {
  while (end > begin && !HasInk(end - 1)) --end;
  float pen = 0;
  for (size_t i = begin; i + 1 < end; ++i) pen += Step(i);
  return end > begin ? pen + letters_[end - 1].advance * fontSize_ : 0;
}

bool TextLayout::MayBreakBefore(size_t index) {
  if (breaks_.empty()) breaks_ = FindLineBreaks(text_);
  return breaks_[index];
}

Vector2 MeasureText(std::string_view text, const Font& font, const TextFrame& frame) {
  TextLayout layout;
  layout.SetText(ParseMarkup(text), &font);
  layout.Fit(frame);
  return layout.Size();
}

}  // namespace vorn
