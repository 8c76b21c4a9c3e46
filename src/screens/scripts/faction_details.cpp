/*
 * Fills a faction's panel from its record: the texts, the faction's visuals, portraits of its
 * seeded troops and the tint. The template supplies the parts through Declare, and nothing is
 * filled in until Setup is called.
 */
#include "screens/scripts/faction_details.h"

#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/widget.h"
#include "foundation/text/color_text.h"
#include "records/config/game.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "ui/labels/populate_util.h"
#include "ui/symbols/content_filler.h"
#include "ui/symbols/faction_specific_component.h"

namespace vorn {

void FactionDetails::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("name", name_);
  // The one part that is required; the others are declared as plain settings.
  settings.Require("description", description_);
  settings.Add("troops", troops_);
  settings.Add("tintWithFactionColour", tintWithFactionColour_);
}

void FactionDetails::Setup(const config::FactionConfig& faction) {
  PopulateUtil::Tran(name_, faction.name);
  PopulateUtil::Tran(description_, faction.description);
  SetUpFactionVisuals(Object(), &faction);
  ContentFiller::ContentActivate(
      troops_, faction.seededTroops(),
      [](PortraitPanelSymbol& symbol, const config::TroopTemplate* troop) {
        // A null troop leaves its symbol without a template.
        if (troop) symbol.SetTemplate(*troop, /*greyedOut=*/false, 0);
      });
  for (const auto& widget : tintWithFactionColour_) {
    widget->SetColor(GetColorFromHexString(faction.primaryColour));
  }
}

REGISTER_COMPONENT(FactionDetails);

}  // namespace vorn
