#include "screens/shop/store/store_sheet.h"

#include "engine/assets/assets.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "screens/shop/store/vorn_iap.h"

namespace vorn {

void StoreSheet::Show(const StoreProduct& product, StandInStore::OnAnswer answer) {
  auto* sheet = RootUI::AddDialogPrefab<StoreSheet>(
      &Service<Assets>().Load<ObjectTemplate>("ui/shop/store/sheet"));
  // Without a sheet nobody could ever answer, so the waiting store gets its no at once.
  if (!sheet) return answer(false);
  sheet->answer_ = std::move(answer);
  const std::string& title = Service<VornIAP>().GetPurchaseTitle();
  // The title that the purchase was started with goes before the product's own name.
  sheet->productName_->SetText(title.empty() ? Lang::Tran(product.name) : title);
  sheet->price_->SetText(StandInStore::PriceText(product.nominalUsdCents));
}

void StoreSheet::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("productName", productName_);
  settings.Require("price", price_);
  settings.Action("PayClicked", this, &StoreSheet::PayClicked);
}

void StoreSheet::PayClicked() {
  // The yes has to come before Close, which says no itself but then finds the callback gone.
  Answer(true);
  Close();
}

void StoreSheet::Close() {
  Answer(false);
  BaseDialog::Close();
}

void StoreSheet::OnDestroyed() {
  // This covers a sheet that is destroyed without having been closed.
  Answer(false);
  BaseDialog::OnDestroyed();
}

void StoreSheet::Answer(bool pays) {
  // The callback is taken out before it is called, so if it closes the sheet in turn, no second
  // answer follows.
  if (answer_) std::exchange(answer_, nullptr)(pays);
}

REGISTER_COMPONENT(StoreSheet);

}  // namespace vorn
