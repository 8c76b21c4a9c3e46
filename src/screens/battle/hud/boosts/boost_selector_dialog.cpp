/*
 * Fills a dialog with a row for each owned boost and hands the chosen one to the caller. Show
 * loads the dialog, keeps the callback and then populates the grid, whose rows get the same
 * faction looks as the dialog itself. A tap on a row runs back through Choose, which reports the
 * boost and closes the dialog.
 */
#include "screens/battle/hud/boosts/boost_selector_dialog.h"

#include <utility>

#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/number_text.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"
#include "model/rewards/user_boosts.h"
#include "records/config/ui.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/symbols/faction_specific_component.h"
#include "ui/tables/qv_pooled_ui_table.h"

namespace vorn {

// A row of the list.
class BoostSelectorItem : public Component {
 public:
  void Setup(const OwnedBoost& item, const config::FactionConfig* faction,
             std::function<void()> choose) {
    SetUpFactionVisuals(Object(), faction);
    portrait_->SetTemplate(*item.boost, 1);
    countLabel_->SetText("x" + AddCommasToNumber(item.count));
    button_->ResetOnClick(*this, std::move(choose));
  }

  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Require("button", button_);
    settings.Require("countLabel", countLabel_);
    settings.Require("portrait", portrait_);
  }

 private:
  Handle<ButtonSymbol> button_;
  Handle<Label> countLabel_;
  Handle<PortraitPanelSymbol> portrait_;
};
REGISTER_COMPONENT(BoostSelectorItem);

BoostSelectorDialog* BoostSelectorDialog::Show(OnBoostSelected onBoostSelected,
                                               const config::FactionConfig* faction) {
  auto* dialog =
      RootUI::LoadShowDialog<BoostSelectorDialog>(&config::UIConfig::boostSelectorDialog);
  // Where no dialog comes up, the callback is dropped without being called, and the null result is
  // the caller's one sign of that.
  if (!dialog) return nullptr;
  dialog->onBoostSelected_ = std::move(onBoostSelected);
  dialog->Populate(faction ? faction : User().Faction().Faction());
  return dialog;
}

void BoostSelectorDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("grid", grid_);
}

void BoostSelectorDialog::Populate(const config::FactionConfig* faction) {
  SetUpFactionVisuals(Object(), faction);
  grid_->Populate(User().Boosts().GetOwnedBoosts(),
                  [this, faction](BoostSelectorItem& row, const OwnedBoost& owned) {
                    // The handler runs long after this call, so it copies the boost's pointer
                    // instead of holding on to the reference to the list's item. The boost itself
                    // must therefore outlive the dialog.
                    row.Setup(owned, faction, [this, boost = owned.boost] { Choose(*boost); });
                  });
}

void BoostSelectorDialog::Choose(const config::BattleBoost& boost) {
  // An empty callback is allowed; a tap then just closes the dialog.
  if (onBoostSelected_) onBoostSelected_(boost);
  Close();
}

REGISTER_COMPONENT(BoostSelectorDialog);

}  // namespace vorn
