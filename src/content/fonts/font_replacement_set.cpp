/*
 * Puts a language's fonts in place by redirecting each default font to the one at the same index
 * in the set. The former redirects are kept, so that undoing a set gives back what was there
 * before it. One shared slot says which set is in force.
 */
#include "content/fonts/font_replacement_set.h"

#include "config/access/config.h"
#include "content/loading/resource_loader.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"

namespace vorn {
namespace {

struct FontSetInForce {
  Handle<FontReplacementSet> set;
};

const std::vector<std::string>& DefaultFontIds() {
  const GameData& baked = Config::SharedBaked();
  return (baked.uiConfig ? baked : Config::Shared()).UIConfig().defaultUIFonts_id;
}

}  // namespace

void FontReplacementSet::Replace() {
  if (Service<FontSetInForce>().set == this) return;
  // The former set has to undo its redirects before these are read, or its fonts would be recorded
  // as those to go back to.
  Clear();
  const std::vector<std::string>& ids = DefaultFontIds();
  for (size_t i = 0; i < ids.size() && i < fonts.size(); ++i) {
    Font* font = Service<ResourceLoader>().Load<Font>(ids[i]);
    // Indices still match after a skipped font.
    if (!font || !fonts[i]) continue;
    replaced_.push_back({font, font->Redirect()});
    font->SetRedirect(fonts[i]);
  }
  Service<FontSetInForce>().set = this;
}

void FontReplacementSet::Clear() {
  if (FontReplacementSet* set = std::exchange(Service<FontSetInForce>().set, nullptr)) {
    set->Restore();
  }
}

// Backwards, for a font that is listed twice.
void FontReplacementSet::Restore() {
  for (; !replaced_.empty(); replaced_.pop_back()) {
    const auto& [font, formerRedirect] = replaced_.back();
    if (font) font->SetRedirect(formerRedirect);
  }
}

void FontReplacementSet::Declare(Settings& settings) {
  settings.Require("fonts", fonts);
}

REGISTER_ASSET(FontReplacementSet, "fontReplacementSet");

}  // namespace vorn
