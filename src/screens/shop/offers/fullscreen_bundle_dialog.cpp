// An offer that fills the screen, ui/shop/offers/fullscreen: its first things stand in places of
// their own, the others in the grid. The step of a timeline names it as its dialog.

#include <algorithm>
#include <vector>

#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/offers/bundle_contents.h"
#include "records/config/meta.h"
#include "screens/shop/offers/bundle_item.h"
#include "screens/shop/offers/time_limited_bundle_dialog.h"
#include "ui/labels/populate_util.h"
#include "ui/tables/qv_ui_grid.h"

namespace vorn {

// The base's Setup calls ShowItems, so the override below has already shared out the contents
// between the fixed places and the grid by the time the three texts of this dialog are filled in.
class FullscreenBundleDialog : public TimeLimitedBundleDialog {
 public:
  void Declare(Settings& settings) override {
    TimeLimitedBundleDialog::Declare(settings);
    settings.Require("staticItems", staticItems_);
    settings.Add("skuName", skuName_);
    settings.Require("tipText", tipText_);
    settings.Require("dividerText", dividerText_);
  }

 private:
  void Setup(const Offer& offer) override {
    TimeLimitedBundleDialog::Setup(offer);
    const config::InAppPurchaseSku* sku = offer.bundle->sku();
    ShowText(skuName_, sku ? sku->name : "");
    ShowText(tipText_, offer.bundle->tipText);
    ShowText(dividerText_, offer.bundle->dividerText);
  }

  void ShowItems(const std::vector<ItemCounts>& entries) override {
    // With 3 places and 5 entries, entries 0 to 2 go into the places and 3 and 4 into the grid.
    // With 2 entries the third place is switched off, and so is the grid, because nothing is left
    // for it.
    const size_t placed = std::min(staticItems_.size(), entries.size());
    for (size_t i = 0; i < staticItems_.size(); ++i) {
      staticItems_[i]->Object().SetActive(i < placed);
      if (i < placed) staticItems_[i]->Setup(entries[i]);
    }
    items_->Object().SetActive(placed < entries.size());
    TimeLimitedBundleDialog::ShowItems({entries.begin() + placed, entries.end()});
  }

  // An empty key is handed on as it is and not looked up, so a bundle without an SKU or without
  // one of these texts gives the label an empty string.
  static void ShowText(const Handle<Label>& label, const std::string& key) {
    PopulateUtil::Activate(label, key.empty() ? key : Lang::Tran(key));
  }

  std::vector<Handle<BundleItem>> staticItems_;
  Handle<Label> skuName_, tipText_, dividerText_;
};

REGISTER_COMPONENT(FullscreenBundleDialog);

}  // namespace vorn
