/*
 * Lets the player put together a flag from an emblem and a colour, picked from two grids. It works
 * on its own copy of the flag: a pick in one grid is combined with the other half of the present
 * flag, then the preview is set up anew and both grids are refreshed. Confirming hands the copy to
 * the callback given to Show.
 */
#include "screens/together/alliance/flag_creator_dialog.h"

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "config/game_data.h"
#include "config/operations/cms_converter.h"
#include "config/operations/flags.h"
#include "engine/templates/settings.h"
#include "engine/tweens/tweeners.h"
#include "engine/widgets/sprites/sprite.h"
#include "records/config/meta.h"
#include "records/config/ui.h"
#include "screens/player/emblems/emblem_symbol.h"
#include "session/session.h"
#include "ui/tables/generic_selector_grid.h"
#include "ui/visibility/boolean_switcher.h"

namespace vorn {
namespace {

// What looks the same as an earlier one is left out.
template <class Record>
std::vector<const Record*> WithoutRepeats(const std::vector<Record>& all,
                                          std::string Record::*look) {
  // The pointers lead into the given vector, which must outlive them and keep its elements in
  // place. The first of several equals wins: looks a, b, a leave the first two records.
  std::vector<const Record*> unlike;
  for (const Record& one : all) {
    const bool isKnown =
        std::ranges::any_of(unlike, [&](const Record* other) { return other->*look == one.*look; });
    if (!isKnown) unlike.push_back(&one);
  }
  return unlike;
}

}  // namespace

// ---- FlagPaletteItem ----

void FlagPaletteItem::Setup(const config::EmblemLayer& emblem, const config::FlagColour* colour,
                            bool chosen) {
  emblem_->Setup(emblem.image(), colour);
  Object().Get<BooleanSwitcher>()->SetSwitch(chosen);
}

void FlagPaletteItem::Setup(const config::FlagColour& colour, bool chosen) {
  sprite_->SetColor(CmsConverter::ParseColor(colour.colour));
  Object().Get<BooleanSwitcher>()->SetSwitch(chosen);
}

void FlagPaletteItem::Declare(Settings& settings) {
  Component::Declare(settings);
  // Both are optional, because the same component serves both grids: an emblem cell uses emblem_,
  // a colour cell sprite_.
  settings.Add("emblem", emblem_);
  settings.Add("sprite", sprite_);
}

REGISTER_COMPONENT(FlagPaletteItem);

// ---- FlagCreatorDialog ----

FlagCreatorDialog* FlagCreatorDialog::Show(const config::AllianceFlag& flag,
                                           OnConfirmed onConfirmed) {
  auto* dialog = RootUI::LoadShowDialog<FlagCreatorDialog>(&config::UIConfig::flagSelectorUI);
  if (!dialog) return nullptr;
  // Has to be in place before the first frame, which draws the preview and fills the grids from
  // flag_.
  dialog->flag_ = flag;
  dialog->onConfirmed_ = std::move(onConfirmed);
  return dialog;
}

void FlagCreatorDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("emblems", emblems_);
  settings.Require("colours", colours_);
  settings.Require("emblemSymbol", emblemSymbol_);
  settings.Action("OnConfirm", this, &FlagCreatorDialog::OnConfirm);
}

void FlagCreatorDialog::OnFirstFrame() {
  BaseDialog::OnFirstFrame();
  emblemSymbol_->Setup(&flag_);
  // These two look the record up at each call, because flag_ changes with the picks. If the player
  // takes an emblem and then blue, the second pick finds that emblem in flag_ and gives it in
  // blue.
  const auto colour = [this] { return Data().GetFlagColourById(flag_.foreground_id); };
  const auto emblem = [this] { return Data().GetEmblemById(flag_.emblem_id); };
  emblems_->Populate(
      WithoutRepeats(Data().emblems, &config::EmblemLayer::image_id),
      [this, colour](FlagPaletteItem& cell, const config::EmblemLayer* one) {
        cell.Setup(*one, colour(), one->id == flag_.emblem_id);
      },
      [this, colour](FlagPaletteItem&, const config::EmblemLayer* one) { Choose(one, colour()); });
  colours_->Populate(
      WithoutRepeats(Data().flagColours, &config::FlagColour::colour),
      [this](FlagPaletteItem& cell, const config::FlagColour* one) {
        cell.Setup(*one, one->id == flag_.foreground_id);
      },
      [this, emblem](FlagPaletteItem&, const config::FlagColour* one) { Choose(emblem(), one); });
}

void FlagCreatorDialog::Choose(const config::EmblemLayer* emblem,
                               const config::FlagColour* colour) {
  flag_ = MakeAllianceFlag(emblem, colour);
  emblemSymbol_->Setup(&flag_);
  // The swing is optional: a preview without a TweenRotation simply changes its picture.
  if (auto* swing = emblemSymbol_->Object().Get<TweenRotation>()) swing->Restart();
  // A new colour repaints the emblem cells as well as moving the mark among the colours, so
  // refreshing the tapped grid alone would leave the other out of date.
  emblems_->Refresh();
  colours_->Refresh();
}

void FlagCreatorDialog::OnConfirm() {
  Close();
  onConfirmed_(flag_);
}

REGISTER_COMPONENT(FlagCreatorDialog);

}  // namespace vorn
