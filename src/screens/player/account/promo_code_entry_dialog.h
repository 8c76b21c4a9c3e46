// The player types a promo code, and the server redeems it. What it gives arrives like any reward.
#pragma once

#include <optional>

#include "net/commands/rewards/promo_codes.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class TextInput;

class PromoCodeEntryDialog : public BaseDialog {
 public:
  static PromoCodeEntryDialog* Show();

  void Declare(Settings& settings) override;

 private:
  void SubmitCode();
  void ShowResult(std::optional<RedeemPromoCodeResult> result);  // none: it couldn't be sent
  void SetLoading(bool loading);

  Handle<TextInput> codeEntry_;
  Handle<SceneObject> submitButton_, loadingSpinner_;
  Handle<const ObjectTemplate> errorDialogPrefab_;
  Subscription reply_;
};

}  // namespace vorn
