/*
 * Reads one font from bytes in memory and gives its glyphs: shapes and kernings in ems, and pixels
 * for a strike. The constructor opens the same bytes in FreeType and HarfBuzz and throws if
 * FreeType finds no outlines in them. ShapeOf and Kerning remember their answers, while Render
 * draws anew each time. The methods share the FreeType face with its glyph slot, the stroker and
 * the HarfBuzz buffer, so calls on one typeface mustn't overlap.
 */
#include "engine/widgets/text/typeface.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_STROKER_H
#include <hb.h>

#include <algorithm>
#include <array>

#include "engine/templates/element.h"

namespace vorn {
namespace {

// Never set back. A higher typefacesGone tells labels that glyph pointers they keep may be void;
// typefacesMade gives each typeface its own serial, from 1.
uint32_t typefacesMade = 0, typefacesGone = 0;

// Hinting presses the dot of an i onto its stem. What is over a letter gets a pixel of air.
void LiftMark(FT_Outline& outline) {
  constexpr FT_Pos kPixel = 64;
  struct Part {
    FT_Pos bottom, top;
  };
  std::vector<Part> parts(outline.n_contours);
  for (int i = 0, point = 0; i < outline.n_contours; ++i) {
    parts[i] = {outline.points[point].y, outline.points[point].y};
    for (; point <= outline.contours[i]; ++point) {
      parts[i].bottom = std::min<FT_Pos>(parts[i].bottom, outline.points[point].y);
      parts[i].top = std::max<FT_Pos>(parts[i].top, outline.points[point].y);
    }
  }
  if (parts.size() < 2) return;

  const Part mark = *std::ranges::max_element(parts, {}, &Part::bottom);
  Part letter = *std::ranges::min_element(parts, {}, &Part::bottom);
  for (const Part& part : parts) {
    if (part.bottom < mark.bottom) letter.top = std::max(letter.top, part.top);
  }
  const FT_Pos air = mark.bottom - letter.top;
  // Left alone are parts that overlap, that have a pixel between them already, or whose upper one
  // isn't the smaller, as in "=". With 20 of 64 units of air, the mark goes up by 44.
  if (air < 0 || air >= kPixel || mark.top - mark.bottom >= letter.top - letter.bottom) return;
  for (int i = 0, point = 0; i < outline.n_contours; ++i) {
    for (; point <= outline.contours[i]; ++point) {
      if (parts[i].bottom >= mark.bottom) outline.points[point].y += kPixel - air;
    }
  }
}

}  // namespace

// FreeType draws; HarfBuzz reads the kerning, which most fonts keep in tables that FreeType skips.
struct Typeface::Libraries {
  // Runs also when the constructor of Typeface throws, as this member is complete by then; handles
  // not made yet are still null. The stroker goes before the library whose memory it uses.
  ~Libraries() {
    hb_buffer_destroy(pair);
    hb_font_destroy(shaper);
    FT_Stroker_Done(stroker);
    FT_Done_FreeType(library);  // with its face
  }

  FT_Library library = nullptr;
  FT_Face face = nullptr;
  FT_Stroker stroker = nullptr;
  hb_font_t* shaper = nullptr;
  hb_buffer_t* pair = hb_buffer_create();
};

Typeface::Typeface(std::string bytes)
    : bytes_(std::move(bytes)),
      libraries_(std::make_unique<Libraries>()),
      serial_(++typefacesMade) {
  Libraries& use = *libraries_;
  // Both libraries read bytes_ in place without a copy, so the string must stay unchanged as long
  // as they live.
  if (FT_Init_FreeType(&use.library) || FT_Stroker_New(use.library, &use.stroker) ||
      FT_New_Memory_Face(use.library, reinterpret_cast<const FT_Byte*>(bytes_.data()),
                         static_cast<FT_Long>(bytes_.size()), 0, &use.face) ||
      !FT_IS_SCALABLE(use.face) || use.face->units_per_EM == 0) {
    throw Mistake("this is no font with outlines");
  }
  hb_blob_t* blob =
      hb_blob_create(bytes_.data(), bytes_.size(), HB_MEMORY_MODE_READONLY, nullptr, nullptr);
  hb_face_t* face = hb_face_create(blob, 0);
  use.shaper = hb_font_create(face);
  hb_face_destroy(face);
  hb_blob_destroy(blob);

  if (ShapeOf('H').index != 0 && !FT_Load_Char(use.face, 'H', FT_LOAD_NO_SCALE)) {
    capitalHeight_ = static_cast<float>(use.face->glyph->metrics.height) / use.face->units_per_EM;
  }
}

Typeface::~Typeface() {
  ++typefacesGone;
}

uint32_t Typeface::CountGone() {
  return typefacesGone;
}

GlyphShape Typeface::ShapeOf(char32_t code) {
  const auto [entry, isNew] = shapes_.try_emplace(code);
  if (isNew) {
    const uint32_t index = FT_Get_Char_Index(libraries_->face, code);
    const float advance = hb_font_get_glyph_h_advance(libraries_->shaper, index);
    entry->second = {index, advance / libraries_->face->units_per_EM};
  }
  return entry->second;
}

float Typeface::Kerning(char32_t left, char32_t right) {
  constexpr size_t kMostKept = 1 << 16;
  if (kernings_.size() >= kMostKept) kernings_.clear();
  const auto [entry, isNew] = kernings_.try_emplace(uint64_t{left} << 32 | right);
  if (!isNew) return entry->second;

  static constexpr hb_feature_t kNoLigatures{HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START,
                                             HB_FEATURE_GLOBAL_END};
  const std::array<uint32_t, 2> codes{left, right};
  hb_buffer_t* pair = libraries_->pair;
  hb_buffer_clear_contents(pair);
  hb_buffer_add_utf32(pair, codes.data(), 2, 0, 2);
  hb_buffer_set_direction(pair, HB_DIRECTION_LTR);
  hb_buffer_guess_segment_properties(pair);
  hb_shape(libraries_->shaper, pair, &kNoLigatures, 1);
  unsigned count = 0;
  const hb_glyph_position_t* shaped = hb_buffer_get_glyph_positions(pair, &count);
  if (count == 2) {
    // In a font of 1000 units per em, advances of 600 and 500 that are shaped to 1060 together
    // give -0.04. If shaping doesn't give two glyphs, the pair keeps its 0.
    const float both = shaped[0].x_advance + shaped[1].x_advance;
    entry->second =
        both / libraries_->face->units_per_EM - ShapeOf(left).advance - ShapeOf(right).advance;
  }
  return entry->second;
}

// Hinted upwards only, so that the glyphs keep their widths.
GlyphPixels Typeface::Render(const GlyphStrike& strike) {
  const FT_Face face = libraries_->face;
  if (FT_Set_Char_Size(face, 0, strike.size, 72, 72) ||
      FT_Load_Glyph(face, strike.index, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP)) {
    return {};
  }
  // These edits need an outline, which is why bitmaps are refused above, and they have to come
  // before FT_Get_Glyph copies the slot.
  LiftMark(face->glyph->outline);
  if (strike.bold) FT_Outline_EmboldenXY(&face->glyph->outline, strike.size / 24, 0);
  FT_Outline_Translate(&face->glyph->outline, strike.shift, 0);

  FT_Glyph glyph = nullptr;
  if (FT_Get_Glyph(face->glyph, &glyph)) return {};
  if (strike.outline > 0) {
    FT_Stroker_Set(libraries_->stroker, strike.outline, FT_STROKER_LINECAP_ROUND,
                   FT_STROKER_LINEJOIN_ROUND, 0);
    // Keeps only the outer border, so the result is the whole letter grown by the outline, not a
    // ring; the glyph it replaces is freed.
    FT_Glyph_StrokeBorder(&glyph, libraries_->stroker, false, true);
  }
  GlyphPixels pixels;
  if (!FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true)) {
    const auto& drawn = *reinterpret_cast<FT_BitmapGlyph>(glyph);
    const FT_Bitmap& bitmap = drawn.bitmap;
    pixels = {drawn.left, drawn.top, static_cast<int>(bitmap.width), static_cast<int>(bitmap.rows)};
    for (int row = 0; row < pixels.height; ++row) {
      std::copy_n(bitmap.buffer + row * bitmap.pitch, pixels.width,
                  std::back_inserter(pixels.coverage));
    }
  }
  // By now glyph is the bitmap, or still the outline if drawing failed; either is freed here.
  FT_Done_Glyph(glyph);
  return pixels;
}

}  // namespace vorn
