// What a label is set in: a .ttf or .otf file, or a name for others.
//
//   <font redirect="fonts/Lato-Regular" fallbacks="fonts/symbols"/>
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/widgets/text/typeface.h"

namespace vorn {

class Font : public Asset {
 public:
  struct Glyph {
    Typeface* face = nullptr;  // none if the font leads to no file
    GlyphShape shape;
  };

  // From the font that it redirects to, or else its own file; failing that, from a fallback.
  Glyph GlyphFor(char32_t code) const { return Search(code, 0); }

  // Every label follows at once; this is how a language gets a font of its own.
  void SetRedirect(Font* other);
  Font* Redirect() const { return redirect_; }

  // Draws these glyphs now, for the present window, instead of when a label first shows them.
  void Preload(std::string_view characters, int32_t size, bool bold = false) const;

  void Declare(Settings& settings) override;
  void ReadBytes(std::string_view bytes) override;

 private:
  Glyph Search(char32_t code, int depth) const;

  std::unique_ptr<Typeface> face_;
  Handle<Font> redirect_;
  std::vector<Handle<Font>> fallbacks_;
};

}  // namespace vorn
