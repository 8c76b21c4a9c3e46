// Tells why a promo code wasn't redeemed.
#pragma once

#include "net/commands/rewards/promo_codes.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class Label;

class PromoCodeErrorDialog : public BaseDialog {
 public:
  static std::string GetReasonKey(RedeemPromoCodeResult refusal);

  void Setup(RedeemPromoCodeResult refusal);
  void SetupNetworkFail();

  void Declare(Settings& settings) override;

 private:
  Handle<Label> reason_;
};

}  // namespace vorn
