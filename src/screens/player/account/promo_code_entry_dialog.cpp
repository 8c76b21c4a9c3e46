/*
 * Sends the typed code and shows how it went: success closes the dialog, while a refusal or a
 * failed send opens an error dialog. The spinner doubles as the record of a request under way.
 * SetLoading turns it on and the button off, SubmitCode does nothing while it is on, and
 * ShowResult turns it off unless the dialog closes.
 */
#include "screens/player/account/promo_code_entry_dialog.h"

#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "engine/widgets/controls/text_input.h"
#include "records/config/ui.h"
#include "screens/player/account/promo_code_error_dialog.h"
#include "session/session.h"

namespace vorn {

PromoCodeEntryDialog* PromoCodeEntryDialog::Show() {
  auto* dialog =
      RootUI::LoadShowDialog<PromoCodeEntryDialog>(&config::UIConfig::redeemPromoCodeDialog);
  if (dialog) dialog->codeEntry_->SetLimit(kMaxPromoCodeLength);
  return dialog;
}

void PromoCodeEntryDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("codeEntry", codeEntry_);
  settings.Require("submitButton", submitButton_);
  settings.Require("loadingSpinner", loadingSpinner_);
  settings.Require("errorDialogPrefab", errorDialogPrefab_);
  settings.Action("SubmitCode", this, &PromoCodeEntryDialog::SubmitCode);
}

void PromoCodeEntryDialog::SubmitCode() {
  if (IsClosed() || loadingSpinner_->IsActive() || !IsPromoCode(codeEntry_->Text())) return;
  SetLoading(true);
  const VornServiceResult result = RedeemPromoCode::Send(Online(), codeEntry_->Text());
  reply_ = result.Then([this](const auto& resp) { ShowResult(RedeemPromoCode::GetResult(resp)); },
                       [this] { ShowResult(std::nullopt); });
}

void PromoCodeEntryDialog::ShowResult(std::optional<RedeemPromoCodeResult> result) {
  // An empty optional doesn't equal Ok, so a failed send goes on to the error.
  if (result == RedeemPromoCodeResult::Ok) return Close();
  SetLoading(false);
  auto* error = RootUI::AddDialogPrefab<PromoCodeErrorDialog>(errorDialogPrefab_);
  if (!error) return;
  result ? error->Setup(*result) : error->SetupNetworkFail();
  // When the error closes, the old code is selected as a whole, so that typing replaces it.
  error->closed.Add(*this, [this] {
    codeEntry_->SelectAll();
    codeEntry_->SetFocus(true);
  });
}

void PromoCodeEntryDialog::SetLoading(bool loading) {
  submitButton_->SetActive(!loading);
  loadingSpinner_->SetActive(loading);
}

REGISTER_COMPONENT(PromoCodeEntryDialog);

}  // namespace vorn
