/*
 * Turns a refusal, or a request that failed on the way, into a text key for the reason label.
 */
#include "screens/player/account/promo_code_error_dialog.h"

#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/letter_case.h"

namespace vorn {

std::string PromoCodeErrorDialog::GetReasonKey(RedeemPromoCodeResult refusal) {
  // The key follows the enum's name, so renaming a value calls for a new key in the texts.
  return "promocode-error-" + ToLower(Name(refusal));
}

void PromoCodeErrorDialog::Setup(RedeemPromoCodeResult refusal) {
  reason_->SetKey(GetReasonKey(refusal));
}

void PromoCodeErrorDialog::SetupNetworkFail() {
  reason_->SetKey("promocode-network-error");
}

void PromoCodeErrorDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("reason", reason_);
}

REGISTER_COMPONENT(PromoCodeErrorDialog);

}  // namespace vorn
