// The fonts that a language brings, in the order of the config's default fonts, which they replace:
//
//   <fontReplacementSet fonts="fonts/ja/body, fonts/ja/display"/>
#pragma once

#include <string_view>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/widgets/text/font.h"

namespace vorn {

class FontReplacementSet : public Asset {
 public:
  static constexpr std::string_view kAssetName = "FontReplacementSet";  // within its bundle
  static constexpr std::string_view kBundlePrefix = "font-";            // before the language

  // The default fonts are back when its bundle is unloaded.
  ~FontReplacementSet() override { Restore(); }

  std::vector<Handle<Font>> fonts;  // may be fewer than the default ones

  void Replace();       // instead of the set in force; a font that doesn't load is passed over
  static void Clear();  // brings the default fonts back

  void Declare(Settings& settings) override;

 private:
  struct Replaced {
    Handle<Font> font;
    Handle<Font> formerRedirect;
  };

  void Restore();

  std::vector<Replaced> replaced_;
};

}  // namespace vorn
