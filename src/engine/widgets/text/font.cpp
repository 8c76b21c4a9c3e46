/*
 * Finds the face and shape for a character through redirects, the font's own file and fallbacks,
 * and can have the glyphs rendered ahead of use. A font may have no file of its own and live on
 * its redirect alone.
 */
#include "engine/widgets/text/font.h"

#include "engine/templates/settings.h"
#include "engine/widgets/text/glyph_cache.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/ui_root.h"
#include "foundation/text/utf8.h"

namespace vorn {

// Index 0 is a font file's sign for a missing glyph, so it sends the search on to the fallbacks.
// If they fail too, the first face found is returned with index 0. At the greatest depth just the
// font's own file is tried, which ends circles.
Font::Glyph Font::Search(char32_t code, int depth) const {
  constexpr int kMaxDepth = 4;  // fonts may name one another in a circle
  Glyph own;
  if (redirect_ && depth < kMaxDepth) own = redirect_->Search(code, depth + 1);
  if (!own.face && face_) own = {face_.get(), face_->ShapeOf(code)};
  if (own.shape.index != 0 || depth == kMaxDepth) return own;
  for (const Font* fallback : fallbacks_) {
    const Glyph other = fallback ? fallback->Search(code, depth + 1) : Glyph();
    if (other.shape.index != 0) return other;
  }
  return own;
}

void Font::SetRedirect(Font* other) {
  redirect_ = other;
  Label::RefreshAll();
}

void Font::Preload(std::string_view characters, int32_t size, bool bold) const {
  const UiRoot* root = Scene::Current().Find<UiRoot>();
  const float pixels = size * (root ? root->PixelsPerUnit() : 1);
  for (size_t position = 0; position < characters.size();) {
    const Glyph glyph = GlyphFor(NextCodePoint(characters, position));
    // A glyph is rendered once for each fraction of a pixel at which it may start, without an
    // outline.
    for (int step = 0; glyph.face && step < GlyphCache::kStepsPerPixel; ++step) {
      Service<GlyphCache>().Get(*glyph.face,
                                GlyphCache::StrikeFor(glyph.shape.index, pixels, step, 0, bold));
    }
  }
}

void Font::Declare(Settings& settings) {
  settings.Add("redirect", redirect_);
  settings.Add("fallbacks", fallbacks_);
}

void Font::ReadBytes(std::string_view bytes) {
  face_ = std::make_unique<Typeface>(std::string(bytes));
}

REGISTER_ASSET(Font, "font");
REGISTER_ASSET(Font, ".ttf");
REGISTER_ASSET(Font, ".otf");

}  // namespace vorn
