/*
 * Shows a grid with one card for each shop category it is given, and takes the player to the one
 * he taps. Show loads the dialog and fills the grid at once; each card then acts on its own and
 * finds the dialog through its parents to close it. The cards hold on to the category records by
 * reference, so these must live as long as the dialog, while the vector passed to Show isn't
 * needed afterwards by the cards.
 */
#include "screens/army/crystals/crystal_faction_select_dialog.h"

#include "engine/templates/settings.h"
#include "model/shop/shop_badges.h"
#include "records/config/meta.h"
#include "records/config/ui.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "screens/shop/shop_dialog.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/symbols/faction_specific_component.h"
#include "ui/symbols/rooster_symbol.h"
#include "ui/tables/qv_ui_grid.h"

namespace vorn {
namespace {

// The card of one category, ui/army/crystals/side_card.
class CrystalButtonDetails : public Component {
 public:
  // Both lambdas below capture the category by reference and run later, after Setup has returned.
  void Setup(const config::ShopCategory& category) {
    SetUpFactionVisuals(Object(), category.faction());
    portrait_->SetTemplate(category, /*largeText=*/true, nullptr);
    // A formula instead of a number, so the count can be worked out anew. User() is asked only if
    // there is a profile; without one the count is 0.
    rooster_->SetRoosterFormula([&category] {
      return Session::HasProfile()
                 ? ShopConfigUtils::GetRoosterCountForShopCategory(User(), &category)
                 : 0;
    });
    // It makes room: who leaves the shop is back at the bridge.
    button_->ResetOnClick(*this, [this, &category] {
      ShopDialog::ShowCategory(category);
      if (auto* choice = Object().GetInParents<CrystalFactionSelectDialog>()) choice->Close();
    });
  }

  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Require("button", button_);
    settings.Require("portrait", portrait_);
    settings.Require("rooster", rooster_);
  }

 private:
  Handle<ButtonSymbol> button_;
  Handle<PortraitPanelSymbol> portrait_;
  Handle<RoosterSymbol> rooster_;
};

}  // namespace

CrystalFactionSelectDialog* CrystalFactionSelectDialog::Show(
    const std::vector<const config::ShopCategory*>& categories) {
  auto* dialog = RootUI::LoadShowDialog<CrystalFactionSelectDialog>(
      &config::UIConfig::crystalFactionSelectDialog);
  if (dialog) {
    // The pointers in the list must not be null, as the cell dereferences them unasked. If the
    // dialog couldn't be loaded, nothing is filled and the caller gets null.
    dialog->crystalButtons_->Populate(
        categories, [](CrystalButtonDetails& card, const config::ShopCategory* category) {
          card.Setup(*category);
        });
  }
  return dialog;
}

void CrystalFactionSelectDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("crystalButtons", crystalButtons_);
}

REGISTER_COMPONENT(CrystalButtonDetails);
REGISTER_COMPONENT(CrystalFactionSelectDialog);

}  // namespace vorn
