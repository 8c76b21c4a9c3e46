/*
 * Fills a panel from one item of a slide. The title is only translated, the text also has its
 * starred passages rewritten as markup, and the picture may depend on the player's faction.
 */
#include "screens/shared/slides/tutorial_slide_panel.h"

#include "config/entities/factions.h"
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/ui_scaling_sprite.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/profile/player_env.h"
#include "model/profile/player_faction.h"
#include "records/config/ui.h"
#include "screens/shared/portraits/load_portrait.h"
#include "screens/shared/portraits/portrait.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"

namespace vorn {
namespace {

// A picture for the player's faction goes before the common one. Without a profile User() isn't
// asked at all. The result may be null.
const config::MavelAsset* PictureOf(const config::TutorialSlideItem& item) {
  const config::FactionConfig* faction = GetUserFaction(Online().Context());
  const config::MavelAsset* ofFaction =
      Session::HasProfile() ? Resolve(GetQueryEnv(User()), item.uiImageByFaction, faction)
                            : nullptr;
  return ofFaction ? ofFaction : item.image();
}

}  // namespace

std::string ReplaceEmphasis(std::string_view text, std::string_view replacement) {
  // With "<$1>", "Tap *here* now" becomes "Tap <here> now". A replacement without "$1" takes the
  // passage's place whole, since substr up to npos yields all of it.
  const size_t slot = replacement.find("$1");
  const bool keepsText = slot != std::string_view::npos;
  std::string result;
  for (;;) {
    const size_t begin = text.find('*');
    const size_t end = begin == std::string_view::npos ? begin : text.find('*', begin + 1);
    // No further pair: the rest is copied as it is, together with a single asterisk left over.
    if (end == std::string_view::npos) return result.append(text);
    result.append(text.substr(0, begin)).append(replacement.substr(0, slot));
    if (keepsText) {
      result.append(text.substr(begin + 1, end - begin - 1)).append(replacement.substr(slot + 2));
    }
    // The search goes on behind the closing asterisk, so it can't open the next passage.
    text.remove_prefix(end + 1);
  }
}

void TutorialSlidePanel::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("title", title_);
  settings.Require("desc", desc_);
  settings.Require("picture", picture_);
  settings.Add("emphasisReplacement", emphasisReplacement_);
}

void TutorialSlidePanel::Setup(const config::TutorialSlideItem& item) {
  PopulateUtil::Tran(title_, item.title);
  // Translated first, because the asterisks stand in the translation and each language marks its
  // own words.
  PopulateUtil::Populate(desc_, ReplaceEmphasis(Lang::Tran(item.desc), emphasisReplacement_));
  // Without one it keeps that of its template.
  if (const auto* picture = PictureOf(item)) LoadPortraitInto(picture_, PortraitOf(picture));
}

REGISTER_COMPONENT(TutorialSlidePanel);

}  // namespace vorn
